namespace Tidewarden.Client;

/// <summary>The motions of the puzzle's panel: a piece that is placed, a picture that is finished, a reward that doubles.</summary>
public sealed class PuzzleEffects : Component
{
    private const float FlySeconds = 0.26f, MarkSeconds = 0.86f, RestSeconds = 0.7f;
    private const float ClearSeconds = 2.2f;
    private const float TrailSeconds = 1, HitSeconds = 2, BoxSeconds = 1;

    /// <summary>How large a piece is in the row, compared to the frame.</summary>
    private const float ScaleInRow = 0.42f;

    /// <summary>How far the sparkle over a corner piece is moved to the side, away from the middle.</summary>
    private const float SideShift = 8;

    private static readonly Vector2 TrailStart = new(420, 350), TrailBend = new(355, -71), TrailEnd = new(1.4f, -266);

    [Bound] private Node[] _slots = [];
    [Bound] private Node _aniImgWrap = null!, _fixedParticle = null!, _effectTrail = null!, _effectHit = null!;
    [Bound] private Template _puzzleFinishEffect = null!;
    [Bound] private Skeleton _effectUpgradeBox = null!;
    [Bound] private UIPuzzleGifiDetaile _giftDetail = null!;

    private readonly List<int> _audioIdList = [];
    private int _placing;

    public IReadOnlyList<Node> Slots => _slots;

    public bool IsPlacing => _placing > 0;

    /// <summary>From when the picture is complete until its celebration is over.</summary>
    public bool IsFinishing { get; set; }

    public bool IsBusy => IsPlacing || IsFinishing;

    public void StopSounds()
    {
        foreach (int id in _audioIdList) AudioPlayer.Instance.Stop(id);
        _audioIdList.Clear();
    }

    /// <summary>A routine: a piece flies from its item to its cell.</summary>
    public IEnumerator Place(int code, Node from, Node slot, bool isUniversal)
    {
        _placing++;
        Node? flying = null;
        try
        {
            Play("PuzzleUse.mp3");
            var cell = slot.Require<PuzzleSlot>();
            cell.SetFilled(false);
            flying = _aniImgWrap.Children.FirstOrDefault(node => !node.Active) ?? _aniImgWrap.Children[0];
            Image picture = flying.GetBelow<Image>()!;
            picture.Sprite = PuzzleMgr.GetSprite(code);
            picture.SetNativeSize();
            flying.Position = from.Position;
            flying.LocalScale = new Vector3(ScaleInRow);
            flying.SetActive(true);
            flying.ScaleTo(1, FlySeconds);
            yield return flying.MoveTo(cell.Picture.Position, FlySeconds).Eased(Ease.Linear);

            cell.SetFilled(true);
            flying.SetActive(false);
            flying = null; // the next piece may fly with it already
            _fixedParticle.SetParent(slot);
            float shift = code switch { 1 or 7 => -SideShift, 3 or 9 => SideShift, _ => 0 };
            _fixedParticle.LocalPosition = new Vector3(shift, 0, 0);
            _fixedParticle.SetActive(true);
            _fixedParticle.Restart();
            yield return Wait.Seconds(MarkSeconds);
            cell.SetUniversal(isUniversal);
            yield return Wait.Seconds(RestSeconds);
        }
        finally
        {
            flying.Alive()?.SetActive(false);
            _placing--;
        }
    }

    /// <summary>A routine: the finished picture shines, and is cleared away.</summary>
    public IEnumerator Finish(Action clear)
    {
        Node effect = _puzzleFinishEffect.Instantiate(Node);
        effect.LocalScale = SizeAdaptive.Vec3Change(effect.LocalScale, changeX: true, changeY: true, changeZ: true, matchWidth: false);
        Play("PuzzleFinish.mp3");
        yield return Wait.Seconds(ClearSeconds);
        clear();
        while (!effect.IsDestroyed) yield return null;
    }

    /// <summary>A routine: a light flies to the box, which becomes a better one.</summary>
    public IEnumerator Double(Action callback)
    {
        Play("PuzzleExtraRewardEffect.mp3");
        _effectTrail.Rect!.AnchoredPosition = TrailStart;
        _effectTrail.SetActive(true);
        yield return Tween.To(0, 1, TrailSeconds, way => _effectTrail.Rect!.AnchoredPosition = PointAt(way)).Eased(Ease.OutSine).For(_effectTrail);
        _effectTrail.SetActive(false);
        _effectHit.SetActive(true);
        yield return Wait.Seconds(HitSeconds);
        _giftDetail.PlayOnce("chuxian");
        _effectUpgradeBox.Node.SetActive(true);
        _effectUpgradeBox.Play("animation");
        yield return Wait.Seconds(BoxSeconds);
        callback();
    }

    private static Vector2 PointAt(float way) =>
        TrailStart * ((1 - way) * (1 - way)) + TrailBend * (2 * way * (1 - way)) + TrailEnd * (way * way);

    private void Play(string sound) => _audioIdList.Add(AudioPlayer.Play(sound));
}
