namespace Orvo.UI.Visual;

/// <summary>Removes all white space from the typed text, for mail addresses and codes.</summary>
public sealed class TrimInput : Behaviour
{
    /// <summary>The text field, by default the one on the same object.</summary>
    public TextField? Input { get; init; }

    private TextField? Field => Input ?? Object.Get<TextField>();

    public static string RemoveWhiteSpace(string text) =>
        string.Concat(text.Where(static character => !char.IsWhiteSpace(character)));

    public void Trim(string text) => Field?.Text = RemoveWhiteSpace(text);

    protected override void StartStep() => Field?.Ended.AddListener(TrimField);

    protected override void DestroyStep() => Field?.Ended.RemoveListener(TrimField);

    // Reads the text anew, since another listener may have changed it since the event began.
    private void TrimField(string text) => Trim(Field?.Text ?? text);
}
