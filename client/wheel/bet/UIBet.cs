namespace Tidewarden.Client;

/// <summary>The tips about the bet.</summary>
public static class UIBet
{
    public static void ChangeMultiple(int multiple)
    {
        if (multiple != BetData.Multiple) EventCenter.Invoke(EventNames.WheelMultipleChange, multiple);
    }
}
