namespace Tidewarden.Client;

/// <summary>The first monster is too much for one player: the game's own friend is called, and finishes it.</summary>
[Guide(GuideID.DungeonInvite)]
public sealed class DungeonInviteNewGuide() : ForceGuideBase(GuideID.DungeonInvite)
{
    // At whichever step the guide has ended, the monster is beaten: for the server it is dead already.
    protected internal override void OnExitDone()
    {
        if (Global.gameStatus != GameStatus.Playing || DungeonMgr.Instance is not { Data: { } data } dungeons) return;
        dungeons.OnBossDeafeat();
        if (!dungeons.IsStage(DungeonStage.InMyBattle))
        {
            // The reward waits in the list.
            data.hasEntranceReward = true;
            dungeons.TakeSelfBossAway();
            return;
        }

        data.ShowResultOf(data.joinId);
        UIManager.Open(WinID.UIDungeonReward);
    }

    protected override IEnumerator MainGuide()
    {
        yield return base.MainGuide();
        DungeonInviteGuideData lesson = DungeonInviteGuideData.Instance;
        lesson.HideNpcDamage();
        while (DungeonSceneManager.Instance is { isShooting: true }) yield return null;
        yield return WaitForPopups();
        if (UIDungeonBattle.mInstance is not { } battle) yield break;
        yield return ShowDialogListOnMask(DungeonMgr.Instance.Data!.shellNum < 1 ? 161 : 164);

        battle.InviteBtn.Node.SetActive(true);
        GuideMgr.Instance.SetTarget(GuideTargetID.DungeonInviteBtn, battle.InviteBtn.Node, GuideTargetType.UI);
        yield return ShowFingerWithMask(GuideTargetID.DungeonInviteBtn);
        yield return WaitForFingerTargetRegister(GuideTargetID.UIDungeonInviteBtn);
        if (IsExiting) yield break;
        UIDungeonInvite.RemoveBtnListener();
        yield return ShowFingerWithMask(GuideTargetID.UIDungeonInviteBtn);
        UIDungeonInvite.mInstance?.Hide();
        yield return ShowDialogListOnMask(162);
        yield return lesson.PlayFireBoss();
        yield return ShowDialogListOnMask(163);
    }
}

/// <summary>The friend's shots. They are only shown: the server has already counted them.</summary>
public sealed class DungeonInviteGuideData : LoginSingleton<DungeonInviteGuideData>
{
    private const int LargestShot = 400;

    private readonly List<int> _damageList = [], _damageListForShow = [];
    private DungeonDamageInfo? _npcInfo;
    private int _totalDamage;

    private static DungeonData Data => DungeonMgr.Instance.Data!;

    /// <param name="data">Of a shot's reply.</param>
    public void ParseGuide(JsonNode? data)
    {
        GuideMgr guides = GuideMgr.Instance;
        if (data.GetInt("dunGuide") != 1 || guides.IsGuideFinish(GuideID.DungeonInvite) || guides.IsForceGuideingById(GuideID.DungeonInvite)) return;
        Data.joinRemainHp = Data.GetDamageInfoFromUid(FriendData.NpcUid)?.damage ?? 0;
        guides.ActiveGuide(GuideID.DungeonInvite);
    }

    public void HideNpcDamage()
    {
        _npcInfo = Data.GetDamageInfoFromUid(FriendData.NpcUid);
        _totalDamage = 0;
        if (_npcInfo is not null) Data.damageList.Remove(_npcInfo);
        _damageList.Clear();
        _damageListForShow.Clear();
        EventCenter.Invoke(EventNames.DungeonBattleViewUpdate);
    }

    /// <summary>A routine.</summary>
    public IEnumerator PlayFireBoss()
    {
        if (_npcInfo is null) yield break;
        yield return Wait.Seconds(1);
        _damageList.AddRange(Shots(Data.joinRemainHp));
        foreach (int damage in _damageList)
        {
            _damageListForShow.Add(damage);
            EventCenter.Invoke(EventNames.DungeonFriendAttack, damage);
            yield return Wait.Seconds(0.4f);
        }

        yield return Wait.Seconds(3);
    }

    /// <summary>One of the shots has come down.</summary>
    public void OnShellBomb()
    {
        if (_damageListForShow is not [int damage, ..] || _npcInfo is null) return;
        _damageListForShow.RemoveAt(0);
        _totalDamage += damage;
        _npcInfo.damage = _totalDamage;
        _npcInfo.hasChange = true;
        if (!Data.damageList.Contains(_npcInfo)) Data.damageList.Add(_npcInfo);
        Data.joinRemainHp = Math.Max(Data.joinRemainHp - damage, 0);
        Data.damageList.Sort(static (one, other) => other.damage.CompareTo(one.damage));
    }

    private static IEnumerable<int> Shots(int damage)
    {
        for (; damage > LargestShot; damage -= LargestShot) yield return LargestShot;
        if (damage > 0) yield return damage;
    }
}
