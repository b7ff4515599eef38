namespace Tidewarden.Client;

/// <summary>The argument of <see cref="EventNames.BetGainDrop"/>: where in the scene the badge lands, and whom to tell.</summary>
public readonly record struct UIBetDropParam(Vector3 TarWorldPos, Action? OnDropFinish);

/// <summary>The bet as a badge in the corner during a round. It drops onto the gain that it multiplies.</summary>
public sealed class UIBetGainAnim : UIWin
{
    private const float DropSeconds = 0.4f;

    [Bound] private Node _transNum = null!;
    [Bound] private Rect _transIcon = null!;
    [Bound] private Text _txtMultiple = null!;

    /// <param name="multiple">The round's own bet: one that is resumed after a login may have another than the wheel.</param>
    public static void Open(int? multiple = null)
    {
        if ((multiple ?? BetData.Multiple) > 1) UIManager.Open(WinID.UIBetGainAnim, multiple);
    }

    protected override void OnOpen(object? openParams)
    {
        int multiple = openParams as int? ?? BetData.Multiple;
        if (multiple < 2)
        {
            Close();
            return;
        }

        _txtMultiple.Value = $"{multiple}";
        _transIcon.AnchoredPosition = Rect.Size * 0.5f - new Vector2(75, 213);
        _transNum.LocalScale = new Vector3(multiple < 10 ? 1 : 0.8f);
    }

    protected override void OnWinEnable()
    {
        Node.SetAsFirstSibling();
        Listeners.On<UIBetDropParam>(EventNames.BetGainDrop, Drop);
    }

    private void Drop(UIBetDropParam param)
    {
        AudioPlayer.Play("BetGain.mp3");
        Vector2 start = _transIcon.AnchoredPosition;
        Vector2 way = Node.ScreenToLocal(ScreenSpace.ToScreen(param.TarWorldPos, Global.Camera?.CameraComponent)) - start;
        Tween drop = Tween.To(0f, 1f, DropSeconds, t => _transIcon.AnchoredPosition = start + way * new Vector2(t, t * t));
        drop.Eased(Ease.Linear).For(this).OnComplete(() =>
        {
            param.OnDropFinish?.Invoke();
            Close();
        });
    }
}
