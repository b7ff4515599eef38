using System.Text.RegularExpressions;

namespace Tidewarden.Client;

/// <summary>The player's own card. Edits go into the card at once, and to the server when the window closes.</summary>
public sealed class UIUserInfoCard : UIWin
{
    private const string RegexMatchCN = "[\u4e00-\u9fa5]+";
    private const int NameWidth = 6, UnionWidth = 6, SignatureWidth = 32, AddressWidth = 11, SocialWidth = 8;

    private static readonly SexClassify.Sex[] Genders = [SexClassify.Sex.female, SexClassify.Sex.male];

    [Bound] private PlayerInfoUI _playerInfoUI = null!;
    [Bound] private Dropdown _genderDropdown = null!, _constellationDropdown = null!;
    [Bound] private InputField _signatureInput = null!, _addressInput = null!, _socialCountInput = null!;
    [Bound] private Image _unionIcon = null!, _genderIconAtName = null!;
    [Bound] private Text _unionName = null!;
    [Bound] private Node _realNameAuthGo = null!, _genderSelectArrowGo = null!;
    [Bound] private HeadFrameEditor _headFrameEditor = null!;
    [Bound] private CanvasGroup _fields = null!;

    private (string, int, string, string, SexClassify.Sex) _atOpening;

    private static UserCardData Card => Global.userData.userCardData;

    private static (string, int, string, string, SexClassify.Sex) Entries =>
        (Card.signature, Card.constellation, Card.address, Card.socialCount, Card.gender);

    public override void HandlerForBackButton()
    {
        if (_headFrameEditor.IsSelecting) _headFrameEditor.OnClickSelectorCloseArea();
        else Close();
    }

    protected override void OnAwake()
    {
        _signatureInput.Changed += static text => Card.signature = UserCardData.Unbroken(Utils.ShortenNick(text, SignatureWidth));
        _addressInput.Changed += static text => Card.address = Utils.ShortenNick(text, AddressWidth);
        _socialCountInput.Changed += OnSocialCountChanged;
        _constellationDropdown.Changed += static index => Card.constellation = index;
        _genderDropdown.Changed += index =>
        {
            Card.gender = Genders[index];
            _genderIconAtName.Sprite = SexClassify.IconOf(Card.gender);
        };
    }

    protected override void OnOpen(object? openParams)
    {
        Listeners.On(EventNames.UserCardDataBack, Fill);
        UserCardMgr.Instance.InitSelfData();
        _headFrameEditor.Init(_playerInfoUI.headFrameImage);
        Fill();
    }

    protected override void OnClose()
    {
        base.OnClose();
        if (Entries != _atOpening) UserCardMgr.Instance.SubmitUserInfo(Card);
        _atOpening = Entries;
    }

    private void Fill()
    {
        _atOpening = Entries;
        _playerInfoUI.Init(Global.userData.BaseData, NameWidth);

        // An edit of a card that has not come would send all its other fields as empty.
        _fields.CatchesPointer = Card.IsDataBack;
        _fields.Alpha = Card.IsDataBack ? 1 : 0.5f;
        _signatureInput.Value = Card.signature;
        _addressInput.Value = Card.address;
        _socialCountInput.Value = Card.socialCount;
        _realNameAuthGo.SetActive(Global.platform == Platform.Tencent && !Global.IsGuest);
        ShowUnion();
        ShowGender();
        ShowConstellation();
    }

    private void ShowUnion()
    {
        UnionInfoData union = UnionData.Instance.MyData;
        bool isMember = UnionManager.Instance is { IsJoinUnion: true, IsUnLock: true };
        _unionName.Value = isMember ? Utils.ShortenNick(union.Name, UnionWidth) : Language.GetText("UI.UserCardShow.NotJoinUnion");
        _unionIcon.Sprite = Global.GetUnionFlag(union.Flag);
        _unionIcon.Grey = !isMember;
    }

    private void ShowGender()
    {
        _genderDropdown.Interactable = Global.IsInternationalVersion;
        _genderSelectArrowGo.SetActive(Global.IsInternationalVersion);
        _genderDropdown.Options =
        [
            new DropdownOption(Language.GetText("UI.UserCardShow.Gender.Female"), SexClassify.IconOf(SexClassify.Sex.female)),
            new DropdownOption(Language.GetText("UI.UserCardShow.Gender.Male"), SexClassify.IconOf(SexClassify.Sex.male)),
        ];
        _genderDropdown.SetSilently(Array.IndexOf(Genders, Card.gender));
        _genderIconAtName.Sprite = SexClassify.IconOf(Card.gender);
    }

    private void ShowConstellation()
    {
        string[] names = Language.GetArray("UserCardData.Constellation.");
        if (names.Length == 0) return;

        // The list's first name is the search's "any".
        string notSet = Language.GetText("UI.UserCardShow.NotSettong");
        _constellationDropdown.Options =
            [.. names.Select((name, index) => new DropdownOption(index == 0 ? notSet : name, UserCardData.ConstellationIcon(index)))];
        _constellationDropdown.SetSilently(Card.constellation);
    }

    private void OnSocialCountChanged(string text)
    {
        if (Regex.IsMatch(text, RegexMatchCN))
        {
            TopTip.Show(Language.GetText("UI.UserCardShow.Toptip.NotContainCN"));
            text = Regex.Replace(text, RegexMatchCN, "");
            _socialCountInput.Value = text;
        }

        Card.socialCount = Utils.ShortenNick(text, SocialWidth);
    }
}
