using System.Text.RegularExpressions;

namespace Tidewarden.Client;

/// <summary>Takes pictographs out of the input field beside it as they are typed or pasted.</summary>
public sealed partial class DisableInputEmoji : Component
{
    private InputField _inputField = null!;

    // Symbols and dingbats, and U+1F000 to U+1FBFF, each with the selector and the joiner that may follow it; and a pictograph that arrived broken.
    [GeneratedRegex(@"(?:[\u2600-\u27FF]|[\uD83C-\uD83E][\uDC00-\uDFFF])\uFE0F?\u200D?|\uFFFD\uFFFD")]
    private static partial Regex Pictograph { get; }

    protected override void Awake() => _inputField = Node.Require<InputField>();

    protected override void OnEnable() => _inputField.Correcting += Filter;

    protected override void OnDisable() => _inputField.Correcting -= Filter;

    private void Filter(string value)
    {
        if (!Pictograph.IsMatch(value)) return;
        int caret = Pictograph.Replace(value[..Math.Min(_inputField.Caret, value.Length)], "").Length;
        _inputField.Value = Pictograph.Replace(value, "");
        _inputField.Caret = caret;
    }
}
