namespace Tidewarden.Client;

/// <summary>The player has got the helm.</summary>
public sealed class UIUnionCompetitionBeCaptainNotify : UIWin
{
    [Bound] private Button _buttonConfirm = null!;

    protected override void OnAwake() => _buttonConfirm.Clicked += CloseWithoutParam;

    protected override void OnOpen(object? openParams) => Listeners.On(UnionCompetitionInnerEvents.PrepareToExit, CloseWithoutParam);
}

/// <summary>How the race is rowed and won.</summary>
public sealed class UIUnionCompetitionStrategy : UIWin
{
    [Bound] private Button _closeBtn = null!;

    protected override void OnAwake() => _closeBtn.Clicked += CloseWithoutParam;

    protected override void OnWinEnable() => Listeners.On(UnionCompetitionInnerEvents.PrepareToExit, CloseWithoutParam);
}
