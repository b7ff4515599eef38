using System.Globalization;
using System.Runtime.CompilerServices;

namespace Quorvel;

/// <summary>
/// An interpolated line that is not even evaluated below the threshold. The text form of a message is dear: the first one builds the
/// descriptors of the whole schema.
/// </summary>
[InterpolatedStringHandler]
internal ref struct LogText<TLevel> where TLevel : ILogLevel
{
    private DefaultInterpolatedStringHandler _text;

    public LogText(int literalLength, int formattedCount, out bool wanted)
    {
        wanted = WFLogger.Keeps(TLevel.Level);
        if (wanted)
            _text = new DefaultInterpolatedStringHandler(literalLength, formattedCount, CultureInfo.InvariantCulture);
    }

    public void AppendLiteral(string text) => _text.AppendLiteral(text);

    public void AppendFormatted<T>(T value) => _text.AppendFormatted(value);

    public string Take() => _text.ToStringAndClear();
}

internal interface ILogLevel
{
    static abstract WFLogLevel Level { get; }
}

internal readonly struct AtVerbose : ILogLevel
{
    public static WFLogLevel Level => WFLogLevel.VERBOSE;
}

internal readonly struct AtDebug : ILogLevel
{
    public static WFLogLevel Level => WFLogLevel.DEBUG;
}

internal readonly struct AtInfo : ILogLevel
{
    public static WFLogLevel Level => WFLogLevel.INFO;
}
