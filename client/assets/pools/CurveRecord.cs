namespace Tidewarden.Client;

/// <summary>The game's named curves, from the template "Common/CurveRecord". An unknown name is logged and gives an empty curve.</summary>
public sealed class CurveRecord : Component
{
    [Bound] private List<PopCurveDic> _popCurve = [];
    [Bound] private List<CurveDic> _curves = [];
    [Bound] private List<CurveDic> _wheelCurves = [];
    [Bound] private List<CurveDic> _actCollectionCurves = [];
    [Bound] private List<CurveDic> _takeInShopCurves = [];

    private static CurveRecord? Shared => Global.Assets.curves;

    public static Curve GetPopupCurve(PopupType type) =>
        Shared?._popCurve.Find(entry => entry.Type == type)?.Curve ?? Missing("No Curve About Pop Type : " + type);

    public static Curve GetCurve(string name) => FindCurve(name, Shared?._curves);

    public static Curve GetWheelCurve(string name) => FindCurve(name, Shared?._wheelCurves);

    public static Curve GetActCollectionCurve(string name) => FindCurve(name, Shared?._actCollectionCurves);

    public static Curve GetTakeInShopCurve(string name) => FindCurve(name, Shared?._takeInShopCurves);

    private static Curve FindCurve(string name, List<CurveDic>? list)
    {
        for (int i = 0; i < list?.Count; i++)
            if (list[i].Name == name) return list[i].Curve;
        return Missing("No Curve Of Name : " + name);
    }

    private static Curve Missing(string error)
    {
        Debug.LogError(error);
        return new Curve();
    }

    private sealed class PopCurveDic
    {
        [Bound] public PopupType Type = PopupType.None;
        [Bound] public Curve Curve = null!;
    }

    private sealed class CurveDic
    {
        [Bound] public string Name = "";
        [Bound] public Curve Curve = null!;
    }
}
