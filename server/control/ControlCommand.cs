using System.Globalization;
using System.Reflection;

namespace Tidewarden.Server;

/// <summary>A method marked <see cref="CommandAttribute"/>, and the reading of its words.</summary>
internal sealed class ControlCommand(MethodInfo method, CommandAttribute mark)
{
    private readonly ParameterInfo[] _parameters = method.GetParameters();

    public bool NeedsPlayer => _parameters.Any(IsPlayer);

    public string Usage => string.Join(' ', _parameters.Where(parameter => !IsPlayer(parameter))
        .Select(parameter => parameter.IsOptional ? $"[{parameter.Name!.ToUpperInvariant()}]" : parameter.Name!.ToUpperInvariant())
        .Prepend(mark.Name));

    public string Help => $"{Usage}: {mark.Help}";

    public static (string Word, string Remainder) FirstWord(string text) =>
        text.Trim().Split(' ', 2) is [var word, var rest] ? (word, rest.Trim()) : (text.Trim(), "");

    /// <summary>The arguments, with a gap for the player.</summary>
    public object?[] Read(string words)
    {
        var arguments = new object?[_parameters.Length];
        foreach (ParameterInfo parameter in _parameters.Where(parameter => !IsPlayer(parameter)))
        {
            bool takesTheRest = parameter == _parameters[^1] && parameter.ParameterType == typeof(string);
            (string word, words) = takesTheRest ? (words, "") : FirstWord(words);
            if (word != "") arguments[parameter.Position] = Convert(word, parameter.ParameterType);
            else arguments[parameter.Position] = parameter.IsOptional ? parameter.DefaultValue : throw Misused();
        }

        return words == "" ? arguments : throw Misused();
    }

    public string Invoke(Game game, object?[] arguments, Player? player)
    {
        foreach (ParameterInfo parameter in _parameters.Where(IsPlayer)) arguments[parameter.Position] = player;
        object? answer = method.Invoke(game.Get(method.DeclaringType!), BindingFlags.DoNotWrapExceptions, null, arguments, null);
        return System.Convert.ToString(answer, CultureInfo.InvariantCulture) ?? "";
    }

    private static bool IsPlayer(ParameterInfo parameter) => parameter.ParameterType == typeof(Player);

    private object Convert(string word, Type type)
    {
        try
        {
            if (type != typeof(TimeSpan)) return System.Convert.ChangeType(word, type, CultureInfo.InvariantCulture);
            int unit = word[^1] switch { 'm' => 60, 'h' => 3600, 'd' => ServerClock.SecondsADay, _ => 1 };
            double count = double.Parse(word.TrimEnd('s', 'm', 'h', 'd'), NumberStyles.AllowDecimalPoint, CultureInfo.InvariantCulture);
            return TimeSpan.FromSeconds(count * unit);
        }
        catch (Exception unreadable) when (unreadable is FormatException or OverflowException)
        {
            throw Misused();
        }
    }

    private ControlException Misused() => new($"Usage: {Usage}");
}
