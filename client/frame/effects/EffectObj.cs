namespace Tidewarden.Client;

/// <summary>Names the pieces of an effect for the code that plays it.</summary>
public sealed class EffectObj : Component
{
    [Bound] public Node? Ani0, Ani1, Ani2, Ani3, Ani4, Ani5, Ani6, Ani7, Ani8, Ani9, Ani10;
}
