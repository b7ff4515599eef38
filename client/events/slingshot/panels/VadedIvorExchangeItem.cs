namespace Tidewarden.Client;

/// <summary>A box, and the charms that it takes.</summary>
public sealed class VadedIvorExchangeItem : Component
{
    private const float SlowerEach = 0.07f;

    private static readonly string[] Looks = ["", "green", "violet", "coral", "gold"];

    /// <summary>By the charm's id less 1.</summary>
    [Bound] private Image[] icons = [];
    [Bound] private Button exchangeBtn = null!;

    /// <summary>Takes the place of <see cref="exchangeBtn"/> while charms are missing or the limit is reached.</summary>
    [Bound] private Button lookBtn = null!;
    [Bound] private Skeleton canReward = null!;
    [Bound] private Node[] contents = [];

    private Action<int>? _onClick;

    public int index { get; private set; }

    public void Init(int option, int[] charms, Action<int> onClick)
    {
        index = option;
        _onClick = onClick;
        canReward.Skin = Looks[option];
        canReward.Speed = 1 - option * SlowerEach; // or all boxes would jump at once
        for (int i = 0; i < icons.Length; i++) icons[i].Node.SetActive(charms.Contains(i + 1));
    }

    public void SetIcons(Func<int, Sprite> pictureOf)
    {
        for (int i = 0; i < icons.Length; i++) icons[i].Sprite = pictureOf(i);
    }

    public void SetContents(RewardData? reward)
    {
        for (int i = 0; i < contents.Length; i++)
        {
            RewardDetailData? entry = reward?.RewardList.ElementAtOrDefault(i);
            contents[i].SetActive(entry is not null);
            if (entry is null) continue;
            Run(PropertyUtils.SetRewardIcon(contents[i].Require<Image>("IconPlace/Icon"), entry));
            PropertyUtils.SetRewardNumText(contents[i].Require<Text>("Amount"), entry);
        }
    }

    public void SetCanReward(bool value)
    {
        exchangeBtn.Node.SetActive(value);
        lookBtn.Node.SetActive(!value);
        string animation = value ? "box2" : "box1";
        if (canReward.Current()?.Animation.Name != animation) canReward.Play(animation, loop: true);
    }

    protected override void Awake()
    {
        foreach (Button button in (Button[])[exchangeBtn, lookBtn]) button.Clicked += () => _onClick?.Invoke(index);
    }
}
