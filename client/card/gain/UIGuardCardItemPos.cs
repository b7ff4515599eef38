namespace Tidewarden.Client;

/// <summary>Where dealt things come to lie. The node "5/2" gives place and scale of the third of five.</summary>
public sealed class UIGuardCardItemPos : Component
{
    public Node GetTarTrans(int count, int index) => Node.Find($"{count}/{index}") ?? Node.Find("1/0")!;
}
