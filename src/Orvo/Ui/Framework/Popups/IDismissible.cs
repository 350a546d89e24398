namespace Orvo.UI;

/// <summary>Lets a popup be closed with an answer.</summary>
public interface IDismissible
{
    /// <summary>Resolves with the answer.</summary>
    Promise<string> Dismissed { get; }

    bool Resolved { get; }
}

/// <summary>The usual kind. If it is destroyed before an answer, it counts as closed without one.</summary>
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

/// <summary>The index of the chosen button, or -1 without one.</summary>
public readonly record struct ModalResult(int index, string? buttonTitle);
