namespace Tidewarden.Client;

/// <summary>The standard entrance: a round button with the activity's icon, on which what is won for the activity lands.</summary>
public class MainEntranceItem_Normal : MainEntranceItem
{
    private const string IconPath = "Common/Main/MainEntrance/DynamicIcon/Icon_";

    [Bound] protected Button _button = null!;
    [Bound] protected Image _icon = null!;
    [Bound] protected PropFlyDestinationAnchor? _flyDestination;

    private GameAssetRequest? _iconAssetRequest;

    protected override void OnItemAwake()
    {
        _button.Clicked += OnClick;
        _newFlagGO?.SetActive(false);
    }

    protected override void OnItemDestory() => Utils.UnloadDynamicSpriteRequest(_iconAssetRequest);

    protected override void SetContent()
    {
        Run(Utils.SetDynamicSprite(_icon, IconPath + Data!.Id, _iconAssetRequest, request => _iconAssetRequest = request, setNativeSize: true));
        _flyDestination?.SetParam(Data.Id, RotateIcon);
    }

    /// <summary>Called when something that was won for the activity has landed on the entrance.</summary>
    protected virtual void RotateIcon() { }
}
