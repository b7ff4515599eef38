namespace Tidewarden.Client;

/// <summary>The bars of both ladders, made when the wish tree's window first shows.</summary>
public sealed class WishTreeTargets : Component
{
    private const float EffectRoom = 5, FadeSeconds = 0.8f, FaintAlpha = 0.01f;

    [Bound] private RewardTargetProgressSlider _selfTargetSlider = null!, _entireTargetSlider = null!;

    /// <summary>The part of the common bar that fills.</summary>
    [Bound] private Rect _foreground = null!;

    /// <summary>A glow over what is filled.</summary>
    [Bound] private Image _entireSliderEffect = null!;

    /// <summary>Travels up the common bar.</summary>
    [Bound] private Rect _entireValueTrans = null!;
    [Bound] private Text _entireValueText = null!;

    public bool IsFilled { get; private set; }

    /// <summary>A routine: one bar a frame.</summary>
    public IEnumerator Fill(WishTreeData tree)
    {
        yield return null;
        _selfTargetSlider.Init(tree.selfTargetInfo.targetList, FillSelf, initGoStatus: true);
        yield return null;
        _entireTargetSlider.Init(tree.entireTargetInfo.targetList, FillEntire, initGoStatus: true);
        _entireSliderEffect.FadeTo(FaintAlpha, FadeSeconds).Endless(Loop.Yoyo);
        IsFilled = true;

        void FillSelf(Node item, int index) => item.GetBelow<WishTreeTargetItemSelf>()?.SetItem(tree.selfTargetInfo, index);

        void FillEntire(Node item, int index) => item.GetBelow<WishTreeTargetItemEntire>()?.SetItem(tree.entireTargetInfo, index);
    }

    public void Refresh(WishTreeData tree)
    {
        _selfTargetSlider.RefreshItems();
        _selfTargetSlider.SetValue(tree.selfTargetInfo.WishCount, showAni: false);

        int wishes = tree.entireTargetInfo.WishCount;
        _entireTargetSlider.RefreshItems();
        _entireTargetSlider.SetValue(wishes, showAni: false);
        _entireValueText.Value = Utils.ShortenMoney(wishes);
        float length = _foreground.Height, filled = length * _entireTargetSlider.SliderValue;
        _entireValueTrans.AnchoredPosition = _entireValueTrans.AnchoredPosition with { Y = filled };
        float glow = wishes == 0 ? 0 : Math.Clamp(filled + EffectRoom, 0, length);
        Rect effect = _entireSliderEffect.Node.EnsureRect();
        effect.SizeDelta = effect.SizeDelta with { Y = glow };
        Edges border = _entireSliderEffect.Sprite?.Border ?? default;
        effect.Node.SetActive(glow >= border.Top + border.Bottom);
    }
}
