namespace Tidewarden.Client;

/// <summary>Greets a player who comes back to a wrecked island: a box arrives and opens, and its button begins the rebuilding.</summary>
public sealed class UIBrokeProtect : UIWin<BrokeProtect.Param>
{
    [Bound] private Button _btnCheck = null!;
    [Bound] private Skeleton _spine = null!;

    private BrokeProtect.Param _param = null!;

    protected override void OnAwake()
    {
        _btnCheck.Clicked += () =>
        {
            Close();
            GameStateUtils.DisableInputUntil(BrokeProtect.Show(_param));
        };
    }

    protected override void OnOpen(BrokeProtect.Param param)
    {
        _param = param;
        StopRoutines();
        Run(OpenBox());
    }

    private IEnumerator OpenBox()
    {
        using Hold hold = Hold.Input();
        yield return _spine.Play("box1");
        if (_param.RewardUrl == URLs.ProtectReward) AudioPlayer.Play("backProtect.mp3");
        yield return _spine.Play("box2");
        _spine.Play("box3", loop: true);
    }

    [WindowSample(WinID.UIBrokeProtect)]
    private static BrokeProtect.Param Sample() => new(1, URLs.ProtectReward);
}
