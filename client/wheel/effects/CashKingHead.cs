namespace Tidewarden.Client;

/// <summary>The cash king's head on the raid sector.</summary>
internal sealed class CashKingHead
{
    [Bound] private Node _root = null!;
    [Bound] private FadeImage _headFrameImage = null!;
    [Bound] private Node _headGO = null!;
    [Bound] private Node _titleEffectGO = null!;
    [Bound] private Node _headEffectGO = null!;

    public Sprite? Picture => _headGO.Require<Image>().Sprite;

    /// <param name="icon">The raid sector's; null for a wheel without one.</param>
    public void PutOn(Node? icon)
    {
        _root.SetActive(icon is not null);
        if (icon is not null)
        {
            _root.Position = icon.Position;
            _root.Rotation = icon.Rotation;
        }
    }

    public void ShowFrame() => _headFrameImage.Visible = true;

    public void SetEffectActive()
    {
        bool isWheelFree = NavigationMgr.Instance?.IsOnWheelPage == true && PopupMgr.Instance?.PopupActive != true;
        _titleEffectGO.SetActive(isWheelFree && !Global.userData.IsOnNoviceGuide);
    }

    public IEnumerator RefreshByStealStatus(StealStatus status)
    {
        if (status == StealStatus.Ready) ShowFrame();
        if (status is not (StealStatus.Prepare or StealStatus.Backing)) yield break;

        _headFrameImage.FadeIn();
        yield return Wait.Seconds(0.55f);
        _headEffectGO.SetActive(true);
        yield return Wait.Seconds(4);
        _headEffectGO.SetActive(false);
    }
}
