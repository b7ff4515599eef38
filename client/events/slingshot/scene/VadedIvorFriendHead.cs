namespace Tidewarden.Client;

/// <summary>The owner of the visited chime, who has something to say to every shot, one thing at a time.</summary>
public sealed class VadedIvorFriendHead : Component
{
    private const int NameLength = 4;
    private const float StandBySeconds = 30, BubbleSeconds = 3;

    [Bound] private PlayerInfoUI _nick = null!;
    [Bound] private Text bubbleText = null!;
    [Bound] private Image emoji = null!;
    [Bound] private Rect bubble = null!;

    /// <summary>The pictures for each occasion. The last of a set is a spare, and never shown.</summary>
    [Bound] private Sprite[] standByEmoji = [], hitEmoji = [], missEmoji = [], hitWindbellEmoji = [], cannotShotEmoji = [], noGiftEmoji = [];

    private double _lastPlayTime;

    /// <summary>The player does nothing, which is worth a word after a while.</summary>
    public bool StandBy
    {
        get;
        set
        {
            if (value && !field) _lastPlayTime = Time.ExactNow;
            field = value;
        }
    }

    private static VadedIvorData Data => VadedIvorContext.Instance.Data;

    public void UpdateFriend() => _nick.Init(new PlayerInfoUI.PlayerInfoUIParam(Data.windbellData.PlayerData ?? new PlayerBaseData(), NameLength));

    public void OnHit() => React(hitEmoji, "VadedIvor.friendBubble.hit");

    public void OnHitWindbell() => React(hitWindbellEmoji, "VadedIvor.friendBubble.hitWindbell");

    public void OnMiss() => React(missEmoji, "VadedIvor.friendBubble.miss");

    public void OnCannotShot() => React(cannotShotEmoji, "VadedIvor.friendBubble.cannotShot");

    public void OnNoGift() => React(noGiftEmoji, "VadedIvor.friendBubble.noGift");

    public void PlayStandBy() => React(standByEmoji, "VadedIvor.friendBubble.standBy");

    protected override void Awake()
    {
        bubble.Node.SetActive(false);
        _lastPlayTime = Time.ExactNow;
    }

    protected override void Update()
    {
        if (StandBy && Time.ExactNow - _lastPlayTime > StandBySeconds) PlayStandBy();
    }

    /// <summary>A bubble that was cut short must not keep the friend silent for ever.</summary>
    protected override void OnDisable() => bubble.Node.SetActive(false);

    private static string GetRandomMessage(string languageKey) =>
        Language.GetArray(languageKey) is { Length: > 0 } lines ? Chance.Show.Pick(lines) : "";

    private void React(Sprite[] sprites, string languageKey)
    {
        if (bubble.Node.Active || Data.isSelfSecne || !Node.ActiveInTree) return;
        Run(PlayBubble(sprites, GetRandomMessage(languageKey)));
    }

    private IEnumerator PlayBubble(Sprite[] sprites, string message)
    {
        AudioPlayer.Play("VadedIvorFriendBubble.mp3");
        emoji.Sprite = sprites[Chance.Show.Range(0, sprites.Length - 1)];
        _lastPlayTime = Time.ExactNow;
        bubble.Node.SetActive(true);
        bubbleText.Value = message;
        bubble.Width = bubbleText.PreferredWidth + bubbleText.Rect.OffsetMin.X - bubbleText.Rect.OffsetMax.X;
        bubble.Node.LocalScale = new Vector3(0.1f);
        bubble.Node.ScaleTo(1, 0.3f).Eased(Ease.OutBack);
        yield return Wait.Seconds(BubbleSeconds);
        bubble.Node.SetActive(false);
    }
}
