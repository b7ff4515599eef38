namespace Tidewarden.Client;

/// <summary>One pet of the list, alive in its picture.</summary>
public sealed class UIPetCard : Component
{
    private const float RoomForTexts = 128, JumpScale = 1.1f, JumpSeconds = 0.2f;

    [Bound] private CameraPicture _rawImg = null!;
    [Bound] private Node _locked = null!;
    [Bound] private Node _detail = null!;
    [Bound] private Text nick = null!;
    [Bound] private Text lv = null!;
    [Bound] private Text _pichNum = null!;
    [Bound] private UIFillSlicedImage _progress = null!;
    [Bound] private Button _selfBtn = null!;
    [Bound] private Text _unlockDesc = null!;
    [Bound] private Node newTag = null!;

    public PetData Data { get; private set; } = new();

    public int Id { get; private set; }

    public void Init(int id)
    {
        Id = id;
        Data = PetMgr.Instance.GetData(id);
        _rawImg.Rect.Size = new Vector2(_rawImg.Node.Parent!.Rect!.Height - RoomForTexts);
        SetContents();
    }

    /// <summary>A routine: the pet as it is now, and its picture.</summary>
    public IEnumerator RefreshPanel()
    {
        Tween.StopAll(_rawImg.Node);
        _rawImg.Node.LocalScale = Vector3.One;
        _rawImg.Color = Color.White;
        yield return PetCameraController.Instance.GetPetShow(_rawImg, Id);
        SetContents();
    }

    public void LightRawImg() => _rawImg.Color = Color.White;

    /// <summary>Lets the pet's picture jump if the pet can be put into a socket, and darkens it if not.</summary>
    public void JumpRawImg()
    {
        if (!PetMgr.Instance.OwnPet(Id) || PetMgr.Instance.IsCarried(Id))
        {
            _rawImg.Color = UIPetSpirit.Dark;
            return;
        }

        Tween.StopAll(_rawImg.Node);
        _rawImg.Color = Color.White;
        _rawImg.Node.ScaleTo(JumpScale, JumpSeconds).OnComplete(() => _rawImg.Node.ScaleTo(1, JumpSeconds));
    }

    protected override void Awake()
    {
        _rawImg.Enabled = false;
        _selfBtn.Clicked += OnPointerClick;
    }

    private void OnPointerClick() => GameStateUtils.DisableInputUntil(UIPetMgr.Instance.OnCardClick(this));

    private void SetContents()
    {
        // Every loading of the pets makes new records.
        if (PetMgr.Instance.CheckID(Id)) Data = PetMgr.Instance.GetData(Id);
        _locked.SetActive(!Data.IsOwn);
        _detail.SetActive(Data.IsOwn);
        if (Data.IsOwn) SetDetail();
        else _unlockDesc.Value = Data.UnlockText;
    }

    private void SetDetail()
    {
        nick.Value = Data.ShortName;
        lv.Value = $"{Data.Level}";
        newTag.SetActive(Data.HasNewTag);
        _pichNum.Value = Data.IsGrown ? "Max" : $"{Utils.ShortenMoney(Data.ExpValue)}/{Utils.ShortenMoney(Data.LevelUpConsume)}";
        _progress.sliceFillAmount = Data.IsGrown ? 1 : (float)Data.ExpValue / Math.Max(1, Data.LevelUpConsume);
    }
}
