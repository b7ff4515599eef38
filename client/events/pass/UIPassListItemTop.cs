namespace Tidewarden.Client;

/// <summary>The ladder's top row, which names the two tracks.</summary>
public sealed class UIPassListItemTop : Component
{
    [Bound] private Animator _yellowLightParentAnim = null!;
    [Bound] private Animator _anim = null!;
    [Bound] private SkinUI _skinUI = null!;

    private readonly Listeners _listeners = new();

    public void SetData()
    {
        _skinUI.SetupSkin();
        _yellowLightParentAnim.Node.SetActive(!PassMgr.Instance.HideItemLight);
        _anim.Play(PassMgr.Instance.DontPlayListEnter ? "TopItem_Empty" : "TopItem_JinChang");
    }

    protected override void Awake()
    {
        _yellowLightParentAnim.Node.Require<AnimEventTransmit>().callBackString = notice =>
        {
            if (notice == "FadeOutDone") _yellowLightParentAnim.Node.SetActive(false);
        };
    }

    protected override void OnEnable()
    {
        _listeners.On(EventNames.PassHideListItemLight, () =>
        {
            if (_yellowLightParentAnim.Node.Active) _yellowLightParentAnim.Play("YellowLight_FadeOut");
        });
        _listeners.On(EventNames.PassShowListItemLight, () =>
        {
            _yellowLightParentAnim.Node.SetActive(true);
            _yellowLightParentAnim.Play("YellowLight_FadeIn");
        });
    }

    protected override void OnDisable() => _listeners.Clear();
}
