namespace Tidewarden.Client;

/// <summary>One entry in the reward window. It slides to its place, and in an optional reward it can be picked.</summary>
public sealed class RewardCard : Component
{
    public const float MoveDuration = 0.3f;

    [Bound] private Image _imgIcon = null!;
    [Bound] private Text _txtNum = null!;
    [Bound] private Node _goSelected = null!;
    [Bound] private Node _goTagVip = null!;
    [Bound] private RewardCardBack _back = null!;
    [Bound] private Button _button = null!;

    /// <summary>Stands for coins: a single one would look poor here.</summary>
    [Bound] private Sprite _coinHeap = null!;

    private Param? _param;
    private Routine? _setUp;

    public bool IsSelected { get; private set; }
    public string PropertyKey => _param?.Reward.PropertyKey ?? "";

    public void Show(Param param)
    {
        _param = param;
        AboveUI.Adopt(Node);
        Node.SetActive(false);
        Tween.StopAll(Node);
        Node.LocalScale = param.Scale;
        _setUp?.Stop();
        _setUp = CoroutineProxy.Start(ShowIcon(param));

        _back.Show(param.Reward, param.IsShowVipBG);
        _goTagVip.SetActive(param.IsShowVipBG);
        _button.Node.SetActive(param.OnClick is not null);
        RewardCardBack.WriteAmount(_txtNum, param.Reward);
        SetUnSelected();

        Node.Position = param.StartPos;
        Node.SetActive(true);
        Node.MoveTo(param.EndPos, MoveDuration);
    }

    public void SetOnSelected()
    {
        IsSelected = true;
        _goSelected.SetActive(true);
    }

    public void SetUnSelected()
    {
        IsSelected = false;
        _goSelected.SetActive(false);
    }

    protected override void Awake() => _button.Clicked += () => _param?.OnClick?.Invoke(this);

    protected override void OnDestroy() => _setUp?.Stop();

    private IEnumerator ShowIcon(Param param)
    {
        _imgIcon.Node.LocalScale = param.ImgScale;
        yield return PropertyUtils.SetRewardIcon(_imgIcon, param.Reward);
        if (param.Reward.PropertyKey == PropertyNames.Money) _imgIcon.Sprite = _coinHeap;
    }

    /// <summary>What a card shows, and its way in the world.</summary>
    public sealed class Param(RewardDetailData reward, Node endTrans)
    {
        public RewardDetailData Reward => reward;
        public Vector3 StartPos { get; private set; } = endTrans.Position;
        public Action<RewardCard>? OnClick { get; private set; }
        public bool IsShowVipBG { get; private set; }
        public Vector3 EndPos => endTrans.Position;
        public Vector3 Scale => endTrans.LocalScale;
        public Vector3 ImgScale => new(reward.PropertyKey == PropertyNames.Piece ? 0.35f : 0.5f);

        public void SetStartPos(Vector3 position) => StartPos = position;

        public void SetOnClickCallBack(Action<RewardCard>? callback) => OnClick = callback;

        public void ShowVipBG() => IsShowVipBG = true;
    }
}
