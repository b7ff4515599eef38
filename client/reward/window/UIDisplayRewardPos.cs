namespace Tidewarden.Client;

/// <summary>Where the cards of a reward stand: a group for each number of cards, and in it a child for each card.</summary>
public sealed class UIDisplayRewardPos : Component
{
    /// <summary>The height of the cards with nothing else on the screen.</summary>
    internal const float UsualY = -0.22f;
    private const float PointsPerUnit = 500;

    public static float GetPosY(RewardDisplayInfo info) =>
        !string.IsNullOrEmpty(info.extraTagPrefabPath) ? -0.4f
        : !string.IsNullOrEmpty(info.extraMidPrefab) ? 0
        : !info.showBox ? UsualY
        : string.IsNullOrEmpty(info.shadowTitle) ? 0
        : -0.2f;

    /// <summary>How much higher than usual the cards stand, in points of the screen.</summary>
    internal static float LiftOf(RewardDisplayInfo info) => (GetPosY(info) - UsualY) * PointsPerUnit;

    public void Init(RewardDisplayInfo info) => Node.LocalPosition = new Vector3(0, GetPosY(info), 0);

    public Node GetTarTrans(int count, int index) => Node.Find($"{count}/{index}") ?? Node.Find("1/0")!;

    protected override void Awake() => AboveUI.Adopt(Node);
}
