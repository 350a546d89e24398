using System.Globalization;

namespace Orvo.UI;

using Orvo.Core;

/// <summary>Ends a popup whose content comes and goes with another one's events. New popups take a
/// <see cref="Dismissible"/>.</summary>
public sealed class PopupResolver : BasicBehaviour, IDismissible
{
    private const string WithoutChoice = "OnDestroy";

    private Action<string>? _disappear;

    public SceneEvent OnAppear { get; } = new();

    public EngineEventWithString OnDisappear { get; } = new();

    public EngineEventWithString OnDismiss { get; } = new();

    public Promise<string> Dismissed { get; } = new();

    public bool Resolved => Dismissed.IsResolved;

    /// <summary>Whoever listens hears every attempt; the first one counts.</summary>
    public void Dismiss(string result)
    {
        OnDismiss.Raise(result);
        Dismissed.TryResolve(result);
    }

    public void DismissPopup(int index) => Dismiss(index.ToString(CultureInfo.InvariantCulture));

    public void DismissPopup(string withChoice) => Dismiss(withChoice);

    /// <summary>The content appears as often as its master does, until that one disappears.</summary>
    public void InitContent(SceneEvent? masterAppear, SceneEvent<string>? masterDisappear)
    {
        masterAppear?.AddListener(OnAppear.Raise);
        _disappear = reason =>
        {
            masterAppear?.RemoveListener(OnAppear.Raise);
            if (_disappear is not null)
                masterDisappear?.RemoveListener(_disappear);
            OnDisappear.Raise(reason);
        };
        masterDisappear?.AddListener(_disappear);
    }

    protected override void DestroyStep()
    {
        Dismissed.TryResolve(WithoutChoice);
        base.DestroyStep();
    }
}
