using static Tidewarden.Client.FriendHelpActionStage;

namespace Tidewarden.Client;

/// <summary>The four cards of a help. Its animator deals them; each card's own turns and throws it.</summary>
public sealed class HelpCardAniController : Component
{
    private const float OthersTurnAfter = 1.5f, LandingSeconds = 0.2f;

    [Bound] private Animator _mainAnimator = null!;
    [Bound] private FriendHelpCardItem[] _cards = [];
    [Bound] private Text _countDownText = null!;

    /// <summary>Asks the player to pick a card, and is hidden after the pick.</summary>
    [Bound] private Node _call = null!;

    private FriendHelpCardItem? Selected => _cards[GetSelectIndex()].Alive();

    private IEnumerable<FriendHelpCardItem> UnSelected => _cards.Where((card, index) => index != GetSelectIndex() && !card.IsDestroyed);

    public int GetSelectIndex() => FriendHelpMgr.Instance.SelectIndex;

    /// <summary>Shows the stage that the help is in.</summary>
    public void PlayAnimator()
    {
        _mainAnimator.Node.SetActive(true);
        FriendHelpActionStage stage = FriendHelpAction.Instance.CurrentStage;
        switch (stage)
        {
            case show:
                Run(Deal());
                break;
            case rotate:
                _call.SetActive(false);
                Run(Turn());
                Selected?.PlayEff(stage);
                break;
            case prepareToFly:
                Selected?.SetAni(stage);
                foreach (FriendHelpCardItem card in UnSelected) card.Hide();
                _mainAnimator.SetTrigger(nameof(prepareToFly));
                break;
            case readyToUse:
                Selected?.SetAni(stage);
                foreach (FriendHelpCardItem card in UnSelected) card.Node.Destroy();
                break;
            case use:
                Selected?.SetAni(stage);
                break;
            case usePause:
                Selected?.PauseAni(true);
                break;
            case useUnpause:
                Selected?.PauseAni(false);
                Selected?.Node.Destroy(LandingSeconds);
                break;
        }
    }

    public void SetCountDown(int seconds)
    {
        _countDownText.Value = seconds + Language.GetText("Common.Time.SecondUnit");
        if (seconds > 0) _countDownText.Node.Restart();
        else _countDownText.Node.SetActive(false);
    }

    protected override void Awake()
    {
        _countDownText.Node.SetActive(false);
        _mainAnimator.Node.SetActive(false);
    }

    private IEnumerator Deal()
    {
        _mainAnimator.SetTrigger(nameof(show));
        yield return null;
        while (_mainAnimator.NormalizedTime < 1) yield return null;
        foreach (FriendHelpCardItem card in _cards)
        {
            card.SetCollider();
            card.EnableClick(true);
        }
    }

    private IEnumerator Turn()
    {
        AudioPlayer.Play("FriendHelp_rotate.mp3");
        foreach (FriendHelpCardItem card in _cards) card.SetupUI();
        Selected?.SetAni(rotate);
        yield return Wait.Seconds(OthersTurnAfter);
        foreach (FriendHelpCardItem card in UnSelected) card.SetAni(rotate);
        AudioPlayer.Play("FriendHelp_rotateAll.mp3");
    }
}
