using static Tidewarden.Client.PushRewardInfo;

namespace Tidewarden.Client;

/// <summary>Claims the function that can be unlocked now. Its picture then flies to where the function lives, and its guide begins.</summary>
public sealed class UIFucUnlockAni : UIWin
{
    [Bound] private Image _unlockSprite = null!, _mask = null!;
    [Bound] private Text _unlockId = null!, _aboutText = null!;
    [Bound] private CanvasGroup _canvasGroup = null!, _startNewFuc = null!;
    [Bound] private Button _starUnlockBtn = null!;
    [Bound] private ObjectCache _roleAssets = null!;
    [Bound] private float _maskHideTime = 0.3f;
    [Bound] private Vector2 _targetTextureWH = new(256), _targetStaticTextureWH = new(310);
    [Bound] private Vector2 _targetStatic2TextureWH = new(225), _targetStatic3TextureWH = new(280);

    private FucUnlockItemData _data = new();
    private bool isCanClick = true;

    private static FucUnlockMgr Unlocks => FucUnlockMgr.Instance;

    /// <summary>The room for a picture, in which it keeps its proportions.</summary>
    public Vector2 CacluateTextureWH(Sprite sprite, string? id)
    {
        Vector2 box = id switch
        {
            ActivityName.Bet or ActivityName.Pet => _targetStaticTextureWH,
            ActivityName.Union => _targetStatic2TextureWH,
            ActivityName.GuardCard => _targetStatic3TextureWH,
            _ => _targetTextureWH,
        };
        _unlockSprite.Node.LocalPosition = Vector3.Zero;
        float ratio = sprite.Size.X / sprite.Size.Y;
        return ratio >= 1 ? new Vector2(box.X, box.Y / ratio) : new Vector2(box.X / ratio, box.X);
    }

    public PropFlyDestinationInfo GetSpriteDestiantionInfo() => _data.Id switch
    {
        ActivityName.Union or ActivityName.SavingPot => new(PropFlyDestination.MainMenu),
        ActivityName.Bet => new(PropFlyDestination.WheelRotate),
        ActivityName.Pet => new(PropFlyDestination.MainEntrance, ActivityName.Pet),
        ActivityName.VadedIvor or ActivityName.Dungeon => new(PropFlyDestination.MainEntrance, ActivityName.ActivityEntrance),
        _ => new(PropFlyDestination.None),
    };

    protected override void OnAwake()
    {
        _starUnlockBtn.Clicked += UnlockBtnClick;
        _startNewFuc.Node.SetActive(false);
        _data = Unlocks.CurFucUnlockItemData ?? _data;
    }

    protected override void OnOpen(object? openParams)
    {
        if (openParams is string id) _data = Unlocks.GetUnlockDataById(id);
        AudioPlayer.Play("ShowFucUnlockAni.mp3");
        SetSpriteAndText();
        Run(OnShow());
    }

    private void SetSpriteAndText()
    {
        Sprite? picture = _roleAssets.GetSprite(_data.Id ?? "");
        if (picture is not null) _unlockSprite.Rect.Size = CacluateTextureWH(picture, _data.Id);
        _unlockSprite.Sprite = picture;
        _unlockSprite.Enabled = picture is not null;
        _unlockId.Value = _data.FunctionName;
        _aboutText.Value = _data.About;
    }

    private IEnumerator OnShow()
    {
        yield return Wait.Seconds(0.05f);
        _startNewFuc.Node.SetActive(true);
        _startNewFuc.Alpha = 0;
        _startNewFuc.FadeTo(1, 0.5f);
    }

    private void UnlockBtnClick()
    {
        if (!isCanClick) return;
        isCanClick = false;
        Run(StartUnlock());
    }

    private IEnumerator StartUnlock()
    {
        using Hold hold = Hold.Input();
        bool canUnlock = Unlocks.IsCurLockFucCanUnlock;
        if (canUnlock) yield return Unlocks.UnlockCurFucUntilOperationBack();
        if (canUnlock && Unlocks.IsRequestSucess)
        {
            yield return null;
            FlyIntoAct();
            yield break;
        }

        Hide();
        if (!canUnlock) TopTip.Show(Language.GetText("FucUnlock.starless"));
    }

    private void FlyIntoAct()
    {
        _mask.FadeTo(0, _maskHideTime);
        _canvasGroup.FadeTo(0, _maskHideTime);

        // The picture flies as a copy, and that flight has its own sound. This one accompanies the fading of the window.
        int sound = AudioPlayer.Play("VadedIvorUseMagicStick.mp3");
        PropFlyDestinationInfo goal = GetSpriteDestiantionInfo();
        EventCenter.Invoke(EventNames.SpriteFly, new PropFlyDestinationAnchor.PropFlyParam(_unlockSprite.Node, goal));
        Unlocks.GuideFuncUnlock(_data.Id!, goal.Destination == PropFlyDestination.None ? 0 : PropFlyDestinationAnchor.FlightSeconds);
        Tween.After(PropFlyDestinationAnchor.RewardFlyTime, () => AudioPlayer.Existing?.Stop(sound)).For(Unlocks);
        Hide();
    }

    // The template has the window destroyed once it has faded.
    private void Hide()
    {
        isCanClick = true;
        Close();
    }
}
