namespace Tidewarden.Client;

/// <summary>The one bubble that tells what a stage of some progress gives. It moves from stage to stage, and goes at a touch.</summary>
public sealed class StageRewardBubble : Component
{
    public const int NoShowingIndex = -1;

    private const float Scale = 1.3f, ScreenMargin = 14;

    private static StageRewardBubble? s_instance;
    private static GameAssetRequest? s_request;

    [Bound] private Node _rewardParentTrans = null!;

    /// <summary>Lies in the row of rewards as its first item; further ones are copies.</summary>
    [Bound] private RewardPreviewItem _rewardItemPrefab = null!;
    [Bound] private TapShowItem _tapShowItem = null!;

    private readonly List<RewardPreviewItem> _rewardItemList = [];

    static StageRewardBubble()
    {
        LoginEnd.Happened += () =>
        {
            s_instance = null;
            s_request = null;
            ShowingIndex = NoShowingIndex;
        };
    }

    /// <summary>The stage whose bubble is shown; -1 for none. After a touch has hidden the bubble, the number stays until that touch ends.</summary>
    public static int ShowingIndex { get; private set; } = NoShowingIndex;

    /// <summary>A routine. The bubble's tip points at the target's position.</summary>
    public static IEnumerator Show(Node target, RewardData data, int index)
    {
        if (s_instance.Alive() is null)
            yield return s_request ??= GameAssets.LoadAsync<Template>("UI/StageRewardBubble");
        if (target.IsDestroyed) yield break;
        (s_instance.Alive() ?? Create())?.PopUp(target, data, index);
    }

    public static void Hide()
    {
        s_instance.Alive()?._tapShowItem.Hide();
        ShowingIndex = NoShowingIndex;
    }

    public static bool IsShowing() => s_instance.Alive()?._tapShowItem.IsShowing() == true;

    protected override void Awake() => _rewardItemList.Add(_rewardItemPrefab);

    protected override void OnDestroy()
    {
        if (s_instance == this) ShowingIndex = NoShowingIndex;
        Release();
    }

    private static StageRewardBubble? Create()
    {
        s_instance = s_request?.As<Template>()?.Instantiate<StageRewardBubble>();
        if (s_instance is null) Release();
        return s_instance;
    }

    private static void Release()
    {
        s_request?.Unload();
        s_request = null;
    }

    private static void OnTapEmpty()
    {
        if (!IsShowing()) return;
        s_instance.Alive()?._tapShowItem.Hide();
        CoroutineProxy.Start(ForgetAfterTouch(ShowingIndex));
    }

    /// <summary>Forgets the stage only when the touch ends: a tap on the stage itself is to close its bubble, and must not open it again.</summary>
    private static IEnumerator ForgetAfterTouch(int index)
    {
        while (Input.PointerHeld) yield return null;
        if (ShowingIndex == index) ShowingIndex = NoShowingIndex;
    }

    private void PopUp(Node target, RewardData data, int index)
    {
        _tapShowItem.HideImmediately();
        Node.SetParent(target);
        Node.LocalPosition = Vector3.Zero;
        Node.LocalRotation = Quaternion.Identity;
        Node.LocalScale = new Vector3(Scale);
        _tapShowItem.Show(OnTapEmpty);
        ShowingIndex = index;
        data.ShowByAutoLoadPreviewItem(_rewardItemPrefab.Node, _rewardParentTrans, _rewardItemList);
        KeepOnScreen(target);
    }

    /// <summary>The last stage of a bar stands at the screen's edge: the row slides inwards over the tip.</summary>
    private void KeepOnScreen(Node target)
    {
        Rect row = _rewardParentTrans.EnsureRect();
        Layout.RebuildNow(_rewardParentTrans);
        float left = target.ScreenToLocal(new Vector2(ScreenMargin, 0)).X / Scale + row.Width / 2;
        float right = target.ScreenToLocal(new Vector2(Screen.Width - ScreenMargin, 0)).X / Scale - row.Width / 2;
        row.AnchoredPosition = row.AnchoredPosition with { X = left <= right ? Math.Clamp(0, left, right) : (left + right) / 2 };
    }
}
