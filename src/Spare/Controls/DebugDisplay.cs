namespace Orvo.UI.Visual;

/// <summary>A text that developers can set from anywhere. A second instance removes itself.</summary>
public sealed class DebugDisplay : SingletonBehaviour<DebugDisplay>
{
    public required TextLabel Label { get; init; }

    public static string? Text
    {
        get => Instance?.Label.Text;
        set => Instance?.Label.Text = value ?? "";
    }

    /// <summary>Does nothing. The base class would move the object out of its page, so that it outlives the
    /// page.</summary>
    protected override void StartStep() { }
}
