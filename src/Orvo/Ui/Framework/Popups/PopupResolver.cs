using System.Globalization;

namespace Orvo.UI;

/// <summary>Closes a popup whose content appears and disappears together with another object, its master. New popups
/// use the simpler <see cref="Dismissible"/>.</summary>
public sealed class PopupResolver : BasicBehaviour, IDismissible
{
    private const string WithoutChoice = "OnDestroy";

    private Action<string>? _onMasterDisappear;

    public SceneEvent OnAppear { get; } = new();

    public EngineEventWithString OnDisappear { get; } = new();

    public EngineEventWithString OnDismiss { get; } = new();

    public Promise<string> Dismissed { get; } = new();

    public bool Resolved => Dismissed.IsResolved;

    /// <summary>Closes the popup with an answer. <see cref="OnDismiss"/> is raised at each call, but only the first
    /// answer counts.</summary>
    public void Dismiss(string result)
    {
        OnDismiss.Raise(result);
        Dismissed.TryResolve(result);
    }

    public void DismissPopup(int index) => Dismiss(index.ToString(CultureInfo.InvariantCulture));

    public void DismissPopup(string withChoice) => Dismiss(withChoice);

    /// <summary>Connects the content to the events of its master. The content appears each time the master does, until
    /// the master disappears for the first time.</summary>
    public void InitContent(SceneEvent? masterAppear, SceneEvent<string>? masterDisappear)
    {
        masterAppear?.AddListener(OnAppear.Raise);
        _onMasterDisappear = reason =>
        {
            masterAppear?.RemoveListener(OnAppear.Raise);
            if (_onMasterDisappear is not null)
                masterDisappear?.RemoveListener(_onMasterDisappear);
            OnDisappear.Raise(reason);
        };
        masterDisappear?.AddListener(_onMasterDisappear);
    }

    protected override void DestroyStep()
    {
        Dismissed.TryResolve(WithoutChoice);
        base.DestroyStep();
    }
}
