namespace Tidewarden.Client;

/// <summary>The rules, with what each rank wins. Two of the lines count down.</summary>
public sealed class UIDungeonRule : UIWin
{
    private const string TextKey = "UI.Dungeon.RulesUI";
    private const int RewardSection = 2, SupplySection = 3;

    [Bound] private Node _contentGo = null!;
    [Bound] private Template _titleGo = null!, _detailItemGo = null!, _rewardItemGo = null!;

    private string[] _titles = [];
    private string[][] _detailRules = [];
    private Text? _nextCallBossTime, _nextSendPropTime;

    private static DungeonData Data => DungeonMgr.Instance.Data ?? new DungeonData();

    private static string BossName => Language.GetText("UI.Dungeon.BossName");

    protected override void OnAwake() => _detailRules = UISimpleRuleWin.GetDoubleContsByLggKey(TextKey, out _titles) ?? [];

    protected override void OnOpen(object? openParams)
    {
        _contentGo.DestroyChildren();
        Run(SetRulesContent());
        Run(UpdateRemainTime());
    }

    private IEnumerator SetRulesContent()
    {
        for (int i = 0; i < _titles.Length; i++)
        {
            UIRuleTitlesItem section = _titleGo.Instantiate<UIRuleTitlesItem>(_contentGo);
            section.InitTitle(i + 1, i == SupplySection ? StringUtils.Format(_titles[i], BossName) : _titles[i]);
            if (i == RewardSection) SetRewardContent(section.Node);
            for (int j = 0; j < _detailRules[i].Length; j++)
            {
                Text line = _detailItemGo.Instantiate(section.Node).Require<Text>("detail");
                line.Value = Line(i, j);
                if (i == SupplySection && j == 0) _nextCallBossTime = line;
                if (i == SupplySection && j == 1) _nextSendPropTime = line;
            }
        }

        yield return Wait.Seconds(0.1f);
        Layout.RebuildNow(Node);
    }

    private void SetRewardContent(Node parent)
    {
        foreach ((int index, RewardData reward) in Data.RewardRules.rewardData.Index())
            _rewardItemGo.Instantiate<UIRuleRewardItem>(parent).Init($"{index + 1}", reward);
    }

    private string Line(int section, int line)
    {
        object[] values = (section, line) switch
        {
            (0, 0) => [Data.RewardRules.baseRate, Data.RewardRules.mostRate],
            (SupplySection, 0) => [BossName, DungeonSceneManager.GetFreeSummonTime],
            (SupplySection, 1) => [Data.shellNumEveryDay, DungeonSceneManager.GetFreeSummonTime],
            (SupplySection, 4) => [Data.RewardRules.minDamageCanGetReward],
            _ => [],
        };
        return values is [] ? _detailRules[section][line] : StringUtils.Format(_detailRules[section][line], values);
    }

    private IEnumerator UpdateRemainTime()
    {
        while (true)
        {
            yield return Ticker.NextSecond;
            if (_nextCallBossTime.Alive() is { } call) call.Value = Line(SupplySection, 0);
            if (_nextSendPropTime.Alive() is { } send) send.Value = Line(SupplySection, 1);
        }
    }
}
