namespace Tidewarden.UnitTests;

/// <summary>Base of the tests of effects around rewards: flying icons, progress bars, figures, the lucky box.</summary>
public abstract class EffectTest : WindowTest
{
    /// <summary>A root with this inside, on the canvas of the game's content.</summary>
    protected static Node Make(string inside) =>
        Template.Parse("Test/Made", $"""<template size="400 400">{inside}</template>""", Archives.Source).Instantiate(Global.Canvas!.Content.Node);

    /// <summary>Every wait ends with a frame, so a few of them in a row run late.</summary>
    protected static void AssertTakes(double seconds, Func<bool> until, double slack = 0.07)
    {
        double start = Time.ExactNow;
        StepUntil(until, seconds + 1);
        Assert.InRange(Time.ExactNow - start, seconds - 0.03, seconds + slack);
    }
}
