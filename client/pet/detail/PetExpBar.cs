namespace Tidewarden.Client;

/// <summary>The experience bar of <see cref="UIPetDetail"/>, which shakes while it rises.</summary>
public sealed class PetExpBar : Component
{
    private const float StartGap = 0.25f;

    [Bound] private UIFillSlicedImage _expProgress = null!;
    [Bound] private Text _expText = null!;

    /// <summary>Has the child "baiguang", which shines while the bar shakes, and "Effect", which rides on its end.</summary>
    [Bound] private Animator _animExpShake = null!;

    private readonly AnimParam _param = new();
    private Node _expShakeEffect = null!, _expShakeParticle = null!;
    private int _lastExp, _lastMax = 1;

    public bool ExpShakeVisible
    {
        set
        {
            _animExpShake.Enabled = value;
            _expShakeEffect.SetActive(value);
        }
    }

    public void Set(PetData pet)
    {
        if (pet.IsGrown)
        {
            _expText.Value = "Max";
            _expProgress.sliceFillAmount = 1;
            return;
        }

        _lastExp = pet.ExpValue;
        _lastMax = Math.Max(1, pet.LevelUpConsume);
        Show(_lastExp);
    }

    /// <summary>A routine: icons fly in from the button.</summary>
    public IEnumerator Fly(Node button)
    {
        var icons = new RewardDetailData(PropertyNames.PetExp, _param.binganNum, _param.binganNum);
        Run(RewardCollectEffect.Play(icons, _expText.Node, button, noTip: true, _param.flyTime, needModify: false));
        yield return Wait.Seconds(_param.flyTime + StartGap);
    }

    /// <summary>A routine: fills the bar up to the pet's new experience or, when it has gained a level, to the end of the old level.</summary>
    /// <param name="arrived">Called as soon as the bar is there.</param>
    public IEnumerator Rise(PetData pet, bool isUpgrade, Action arrived)
    {
        ExpShakeVisible = true;
        Show(_lastExp);
        _expShakeParticle.SetActive(true);
        Tween rise = Tween.To((float)_lastExp, isUpgrade ? _lastMax : pet.ExpValue, _param.progressAddTime, Show).Eased(Ease.OutSine).For(this);
        rise.OnComplete(() =>
        {
            _expShakeParticle.SetActive(false);
            arrived();
        });
        yield return Wait.Seconds(StartGap);
        ExpShakeVisible = false;
        yield return rise;
    }

    /// <summary>Leaves the bar where it is, as the window closes.</summary>
    public void Stop()
    {
        StopRoutines();
        Tween.StopAll(this);
    }

    protected override void Awake()
    {
        _expShakeEffect = _animExpShake.Node.Find("baiguang")!;
        _expShakeParticle = _animExpShake.Node.Find("Effect")!;
        ExpShakeVisible = false;
        _expShakeParticle.SetActive(false);
    }

    private void Show(float exp)
    {
        _expText.Value = $"{(int)exp}/{_lastMax}";
        _expProgress.sliceFillAmount = exp / _lastMax;
        _expShakeParticle.Rect!.AnchoredPosition = new Vector2(_expProgress.Rect.Width * Maths.Clamp01(exp / _lastMax), 0);
    }

    /// <param name="binganNum">An amount, by which the effect picks the number of icons.</param>
    private sealed record AnimParam(int binganNum = 8, float flyTime = 1.2f, float progressAddTime = 1);
}
