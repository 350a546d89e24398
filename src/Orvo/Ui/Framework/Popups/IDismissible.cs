namespace Orvo.UI;

/// Ends a popup.
public interface IDismissible
{
    /// Resolves once, with what was chosen.
    Promise<string> Dismissed { get; }

    bool Resolved { get; }
}

public sealed class Dismissible : Component, IDismissible
{
    private const string WithoutChoice = "OnDestroy";

    public Promise<string> Dismissed { get; } = new();

    public bool Resolved => Dismissed.IsResolved;

    public void Dismiss(string result) => Dismissed.TryResolve(result);

    /// Nothing was chosen.
    public void Dismiss() => Dismiss(WithoutChoice);

    protected override void DestroyStep() => Dismiss();
}

/// The place of the chosen button, or -1 without one.
public readonly record struct ModalResult(int index, string? buttonTitle);
