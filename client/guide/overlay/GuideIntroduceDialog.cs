namespace Tidewarden.Client;

/// <summary>An explanation below the mask's hole. It grows in, and waits for its button, or Enter.</summary>
public sealed class GuideIntroduceDialog : Component
{
    private const float GrowSeconds = 0.8f;

    [Bound] private Node _container = null!;
    [Bound] private Text _dialogText = null!;
    [Bound] private Button _confirmBtn = null!;

    private bool _clickedConfirmBtn;
    private Tween? _tween;

    public float ScalePercent
    {
        get;
        set
        {
            field = value;
            Node.LocalScale = new Vector3(CurveRecord.GetPopupCurve(PopupType.Scale).Evaluate(value));
        }
    }

    /// <summary>A routine: ends when the player has pressed the button. The explanation stays on the screen until <see cref="Hide"/>.</summary>
    public IEnumerator Show(IntroduceDialogCofigItem item)
    {
        _clickedConfirmBtn = false;
        _tween?.Stop();
        Node.LocalScale = Vector3.One;
        _container.Position = _container.Position with { Y = item.DialogPosY };
        _container.SetActive(true);
        Run(GuideDialogNew.Speak(item.AudioName, item.AudioDelayPlayTime));
        SetDialogText(item.Context);
        ScalePercent = 0;
        _tween = Tween.To(0, 1, GrowSeconds, percent => ScalePercent = percent).For(this);
        while (!_clickedConfirmBtn && !(_tween.IsDone && EnterKey.IsPressed)) yield return null;
    }

    public void Hide()
    {
        _clickedConfirmBtn = false;
        _container.SetActive(false);
        StopRoutines();
    }

    public void SetDialogText(string key) => _dialogText.Value = Language.GetText(key);

    protected override void Awake()
    {
        Hide();
        GuideMgr.Instance.SetTarget(GuideTargetID.GuideIntroduceConfirmBtn, _confirmBtn.Node);
        _confirmBtn.Clicked += () => _clickedConfirmBtn = true;
    }
}
