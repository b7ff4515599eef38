using System.Globalization;

namespace Tidewarden.Client;

/// <summary>One sector of the wheel.</summary>
public class WheelItem(int id, string type, long value)
{
    /// <summary>Its place on the wheel, from 1; 0 for a result that no spin gave, -1 for "there is none".</summary>
    public int id { get; } = id;

    public string type { get; } = type;

    /// <summary>At a bet of 1.</summary>
    public long value { get; private set; } = value;

    /// <summary>Among the coin sectors: 0 for the smallest.</summary>
    public int orderForward { get; private set; }

    /// <summary>Among the coin sectors: 0 for the largest.</summary>
    public int orderReverse { get; private set; }

    /// <summary>The key of a type's icon and text: the jackpot's depends on its kind, and an event may have taken the help sector.</summary>
    public static string GetSpecificType(string type) => type switch
    {
        WheelItemType.Destiny when WheelDestinyMgr.Instance?.GetCurrentTypeOnWheel() is { Length: > 0 } kind => "Destiny_" + kind,
        WheelItemType.Help when WheelMgr.IsWheelEventCoverWheelHelpType || WheelMgr.IsIslandChampionshipCoverWheelHelpType => "Point",
        _ => type,
    };

    public static string FormatMultipleChar(int multiple) => multiple < 2 ? "" : multiple.ToString(CultureInfo.InvariantCulture);

    public static void SetupItemsOrder(IEnumerable<WheelItem> coinItems)
    {
        WheelItem[] sorted = [.. coinItems.OrderBy(item => item.value)];
        for (int i = 0; i < sorted.Length; i++)
        {
            sorted[i].orderForward = i;
            sorted[i].orderReverse = sorted.Length - 1 - i;
        }
    }

    public void SetValue(long amount) => value = amount;

    public string GetTextOnWheel(int multiple) => WheelSealMgr.Instance?.GetCurWheelInfo().IsReplacedAsSeal(id) == true
        ? Language.GetText("Wheel.seal")
        : Language.GetText("Wheel." + GetSpecificType(type), Utils.ShortenMoney(value * multiple));

    internal static WheelItem Placeholder(long value = int.MaxValue) => new(-1, "", value);
}

/// <summary>A sector together with the bet that its label shows.</summary>
public sealed class BetItemData(int id, string type, long value, int multiple) : WheelItem(id, type, value)
{
    public BetItemData(WheelItem item, int multiple) : this(item.id, item.type, item.value, multiple)
    {
    }

    public int multiple { get; } = multiple;
}
