namespace Tidewarden.Client;

/// <summary>An item on a card, which appears with a sound and can be picked.</summary>
public sealed class RewardItem_Card : RewardItem
{
    private const float SelectedScale = 1.1f, SelectSeconds = 0.2f;

    private Node _selectedGO = null!;
    private Image _backgroundImage = null!;

    public override void OnAppear()
    {
        PlayAudio();
        _backgroundImage.Node.Require<Button>().Interactable = _onClickHandler is not null;
    }

    public override void SetOnSelected() => Select(true);

    public override void SetUnSelected() => Select(false);

    protected override void InitUI()
    {
        base.InitUI();
        _selectedGO = imageRootTrans.Find("SelectedImage")!;
        _selectedGO.SetActive(false);
        _backgroundImage = imageRootTrans.Require<Image>("Background");
        _backgroundImage.Node.Require<Button>().Clicked += () => _onClickHandler?.Invoke(this);
    }

    protected override void InitConfig() => _audioName = "RewardsBox_ShowReward.mp3";

    private void Select(bool selected)
    {
        IsSelected = selected;
        Tween.StopAll(iconImage.Node);
        iconImage.Node.ScaleTo(ImageScale * (selected ? SelectedScale : 1), SelectSeconds);
        _selectedGO.SetActive(selected);
        _backgroundImage.Color = selected ? new Color(1, 0.92f, 0.016f, 1) : Color.White;
    }
}
