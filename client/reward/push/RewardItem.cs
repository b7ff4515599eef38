namespace Tidewarden.Client;

/// <summary>One entry's icon and amount, standing in front of the interface.</summary>
public class RewardItem : Component
{
    public Image iconImage = null!;
    public Node imageRootTrans = null!, numRootTrans = null!;
    public Text numText = null!;

    protected string? _audioName;
    protected Action<RewardItem>? _onClickHandler;

    public int Index { get; private set; }
    public string PropertyKey { get; private set; } = "";
    public bool IsSelected { get; protected set; }
    public float ImageScale { get; protected set; } = 1;

    public void InitItem(int index, Node place, Action<RewardItem>? clickHandler)
    {
        Index = index;
        IsSelected = false;
        _onClickHandler = clickHandler;
        AboveUI.Adopt(Node);
        Node.Position = place.Position;
        Node.LocalScale = place.LocalScale;
    }

    /// <param name="count">How many items stand together.</param>
    public void SetItem(RewardDetailData entry, int count)
    {
        PropertyKey = entry.PropertyKey;
        SetupScale(PropertyKey);
        SetSpecialShow(count);
        StopRoutines();
        Run(PropertyUtils.SetRewardIcon(iconImage, entry));
        iconImage.Node.LocalScale = new Vector3(ImageScale);
        RewardCardBack.WriteAmount(numText, entry);
        imageRootTrans.GetBelow<RewardCardBack>()?.Show(entry);
    }

    public void PlayAudio() => AudioPlayer.Play(_audioName);

    public virtual void OnAppear() { }

    public virtual void OnAppearActionDone() { }

    public virtual IEnumerator BeforeHide()
    {
        yield return null;
    }

    public virtual void SetOnSelected() { }

    public virtual void SetUnSelected() { }

    protected virtual void InitUI()
    {
        imageRootTrans = Node.Find("Canvas/Root")!;
        numRootTrans = Node.Find("Canvas/NumRoot")!;
        iconImage = imageRootTrans.Require<Image>("Image");
        numText = numRootTrans.Require<Text>("Num");
    }

    protected virtual void InitConfig() { }

    protected virtual void SetupScale(string key) => ImageScale = key == PropertyNames.Piece ? 0.7f : 1;

    protected virtual void SetSpecialShow(int count) { }

    protected sealed override void Awake()
    {
        InitUI();
        InitConfig();
    }
}
