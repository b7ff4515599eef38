namespace Tidewarden.Client;

/// <summary>Tells that the monster has got away, and how much health it had left.</summary>
public sealed class UIDungeonFailed : UIWin<DungeonFailInfo>
{
    [Bound] private UISmallWin _baseWin = null!;
    [Bound] private DungeonHpManager _hpManager = null!;
    [Bound] private Text _title = null!;

    protected override void OnAwake()
    {
        _baseWin.largeBtn.Clicked += Hide;
        _baseWin.largeBtnText.Value = Language.GetText("Common.ok");
        _title.Value = Language.GetText("UI.Dungeon.Fail.Title", Language.GetText("UI.Dungeon.BossName"));
    }

    protected override void OnOpen(DungeonFailInfo info) => _hpManager.SetHp(info.RemainHp, info.TotalHp);

    private void Hide()
    {
        Close();
        if (DungeonMgr.Instance.IsInBattle()) GameStateUtils.DisableInputUntil(DungeonMgr.Instance.ExitBattle());
    }

    [WindowSample(WinID.UIDungeonFailed)]
    private static DungeonFailInfo Sample() => new(20_000, 7_350);
}
