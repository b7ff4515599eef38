namespace Tidewarden.Client;

/// <summary>Shows how much of the next island has loaded, to a player who is ready to sail before that.</summary>
public sealed class UIFindNewIslandProgress : UIWin<float>
{
    [Bound] private Text _txtProgress = null!;
    [Bound] private Image _fill = null!;

    private int _shownPercent = -1;

    public void SetProgress(float progress)
    {
        _fill.Fill = progress;
        int percent = (int)(progress * 100);
        if (percent == _shownPercent) return;
        _shownPercent = percent;
        _txtProgress.Value = $"{percent}%";
    }

    protected override void OnOpen(float progress) => SetProgress(progress);

    [WindowSample(WinID.UINewIslandProgress)]
    private static object Sample() => 0.42f;
}
