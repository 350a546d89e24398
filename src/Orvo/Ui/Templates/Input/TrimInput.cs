namespace Orvo.UI.Visual;

/// <summary>Takes white space out of what was typed, for addresses and codes, which have none.</summary>
public sealed class TrimInput : Behaviour
{
    /// <summary>Without one, the field on the same object.</summary>
    public TextField? Input { get; init; }

    private TextField? Field => Input ?? Object.Get<TextField>();

    public static string RemoveWhiteSpace(string text) =>
        string.Concat(text.Where(static sign => !char.IsWhiteSpace(sign)));

    public void Trim(string text) => Field?.Text = RemoveWhiteSpace(text);

    protected override void StartStep() => Field?.Ended.AddListener(TrimField);

    protected override void DestroyStep() => Field?.Ended.RemoveListener(TrimField);

    /// <summary>Another listener may have changed the text since the event began.</summary>
    private void TrimField(string text) => Trim(Field?.Text ?? text);
}
