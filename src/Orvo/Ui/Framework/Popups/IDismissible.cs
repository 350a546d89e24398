namespace Orvo.UI;

/// <summary>Ends a popup.</summary>
public interface IDismissible
{
    /// <summary>Resolves once, with what was chosen.</summary>
    Promise<string> Dismissed { get; }

    bool Resolved { get; }
}

public sealed class Dismissible : Component, IDismissible
{
    private const string WithoutChoice = "OnDestroy";

    public Promise<string> Dismissed { get; } = new();

    public bool Resolved => Dismissed.IsResolved;

    public void Dismiss(string result) => Dismissed.TryResolve(result);

    /// <summary>Nothing was chosen.</summary>
    public void Dismiss() => Dismiss(WithoutChoice);

    protected override void DestroyStep() => Dismiss();
}

/// <summary>The place of the chosen button, or -1 without one.</summary>
public readonly record struct ModalResult(int index, string? buttonTitle);
