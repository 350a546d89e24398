namespace Orvo.UI;

/// <summary>A popup that the user closes with an answer, such as the name of a button.</summary>
public interface IDismissible
{
    /// <summary>Resolves with the answer when the popup is closed.</summary>
    Promise<string> Dismissed { get; }

    bool Resolved { get; }
}

/// <summary>The usual way to close a popup. If its object is destroyed before, it counts as closed without an
/// answer.</summary>
public sealed class Dismissible : Component, IDismissible
{
    private const string WithoutChoice = "OnDestroy";

    public Promise<string> Dismissed { get; } = new();

    public bool Resolved => Dismissed.IsResolved;

    public void Dismiss(string result) => Dismissed.TryResolve(result);

    /// <summary>Closes the popup without an answer.</summary>
    public void Dismiss() => Dismiss(WithoutChoice);

    protected override void DestroyStep() => Dismiss();
}

/// <summary>The answer of a popup: the index and label of the chosen button. The index is -1 if no button was chosen,
/// or if the popup only gives a text, which is then in the place of the label.</summary>
public readonly record struct ModalResult(int index, string? buttonTitle);
