using Tamsil.DependencyInjection;

namespace Tamsil.View;

/// <summary>Shows the objects of the current value, and hides those of all others.</summary>
public class DiUIVisibilitySwitchViewModelComponent<T> : DiViewModelComponent<T>
{
    private SceneObject[] _switchableObjects = [];

    /// <summary>A value, and the objects that are only shown with it.</summary>
    public readonly record struct Match(T Value, params IReadOnlyList<SceneObject> ActivateUI);

    public IReadOnlyList<Match> Cases { get; set; } = [];

    protected override void WakeStep()
    {
        base.WakeStep();
        _switchableObjects = [.. Cases.SelectMany(static match => match.ActivateUI).Distinct()];
    }

    protected override void ModelDidUpdate(T newValue)
    {
        base.ModelDidUpdate(newValue);
        HashSet<SceneObject> shown =
        [
            .. Cases.Where(match => EqualityComparer<T>.Default.Equals(match.Value, newValue))
                .SelectMany(static match => match.ActivateUI),
        ];
        foreach (var target in _switchableObjects)
            target.Active = shown.Contains(target);
    }
}
