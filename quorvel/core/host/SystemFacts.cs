using System.Drawing;

namespace Quorvel;

/// <summary>What the host knows of app and device. What it does not know keeps its default.</summary>
public sealed record SystemFacts
{
    public string VersionName { get; init; } = "0.0.1";
    public long VersionCode { get; init; } = 1;
    public string OperatingSystem { get; init; } = "";
    public string Model { get; init; } = "";
    public string Processor { get; init; } = "";
    public int ProcessorCount { get; init; }
    public int ProcessorMegahertz { get; init; }
    public int MemoryMegabytes { get; init; }

    /// <summary>A language tag, such as "en-US".</summary>
    public string Locale { get; init; } = "";

    public Size Resolution { get; init; }

    /// <summary>In pixels from the lower left corner.</summary>
    public RectangleF SafeArea { get; init; }

    public float DotsPerInch { get; init; }

    /// <summary>The device's id at the app's attribution SDK, if it has one.</summary>
    public string AttributionId { get; init; } = "";
}
