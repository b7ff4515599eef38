namespace Tidewarden.Client;

/// <summary>
/// A text field and the button that sends it, which Enter presses too. With nothing to send, the button gives the field the keyboard.
/// A command of the debug console is not sent.
/// </summary>
internal sealed class TypedEntry
{
    [Bound] private InputField _field = null!;
    [Bound] private Button _button = null!;

    public InputField Field => _field;

    public bool Enabled
    {
        set => _field.Interactable = _button.Interactable = value;
    }

    /// <param name="submit">Also gets an empty text.</param>
    public void Listen(Action<string> submit)
    {
        _field.Submitted += _ => _button.Click();
        _button.Clicked += () =>
        {
            if (_field.Value == "") _field.AskAgain();
            if (_field.Value != "" && GameDebuger.ExcuteCommand(_field.Value)) _field.Value = "";
            else submit(_field.Value);
        };
    }

    /// <summary>Empty, and ready for the next text.</summary>
    public void Reset()
    {
        _field.Value = "";
        Enabled = true;
    }
}
