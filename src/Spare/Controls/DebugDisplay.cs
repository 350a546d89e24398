namespace Orvo.UI.Visual;

/// <summary>One text that developers can fill from anywhere. A second one takes itself away.</summary>
public sealed class DebugDisplay : SingletonBehaviour<DebugDisplay>
{
    public required TextLabel Label { get; init; }

    public static string? Text
    {
        get => Instance?.Label.Text;
        set => Instance?.Label.Text = value ?? "";
    }

    /// <summary>Where it would be made to last it would leave the page that shows it.</summary>
    protected override void StartStep() { }
}
