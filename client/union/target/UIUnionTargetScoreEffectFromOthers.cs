namespace Tidewarden.Client;

/// <summary>The heads of some mates fly in, and then what all of them have brought.</summary>
public sealed class UIUnionTargetScoreEffectFromOthers : Component
{
    private const float Spread = 150, Gap = 0.2f, HeadsSeconds = 1.5f, ScoreSeconds = 0.833f;

    private readonly List<Node> _listHead = [];

    [Bound] private Node _headPref = null!, _score = null!;
    [Bound] private Text _scoreText = null!;

    /// <summary>A routine.</summary>
    public IEnumerator Show()
    {
        _headPref.SetActive(false);
        _score.SetActive(false);
        int gain = UnionTargetMgr.Instance.animCacheScore;
        if (gain < 1) yield break;

        AudioPlayer.Play("unionTarget_OthersScore.mp3");
        Node.SetActive(true);
        List<FriendData> mates = FriendMgr.Instance.GetFriendListByType(FriendType.union);
        for (int left = Math.Min(mates.Count, Chance.Show.Range(3, 5)); left > 0; left--)
        {
            Node head = _headPref.Copy(_headPref.Parent!);
            head.SiblingIndex = 0;
            _listHead.Add(head);
            head.EnsureRect().AnchoredPosition += new Vector2(Chance.Show.Range(-Spread, Spread), 0);
            head.SetActive(true);
            head.GetBelow<HeadImage>()!.SetHead(Chance.Show.Pick(mates).BaseData.HeadUrl);
            yield return Wait.Seconds(Gap);
            if (IsDestroyed) yield break; // the page has gone with its scene
        }

        yield return Wait.Seconds(HeadsSeconds - Gap);
        if (IsDestroyed) yield break;
        _scoreText.Value = $"+{gain}";
        _score.SetActive(true);
        yield return Wait.Seconds(ScoreSeconds);
        Hide();
    }

    public void Hide()
    {
        foreach (Node head in _listHead) head.Destroy();
        _listHead.Clear();
        Node.SetActive(false);
    }
}
