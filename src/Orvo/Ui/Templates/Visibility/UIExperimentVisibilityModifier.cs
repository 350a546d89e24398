using Orvo.Remoting.Analytics;

namespace Orvo.UI.Visual;

/// <summary>The share of devices that see an object in an experiment, from 0 to 1.</summary>
public sealed class UIExperimentWeight : Component
{
    public float Weight { get; set; }
}

/// <summary>Shows one of its children, always the same on the same device.</summary>
public sealed class UIExperimentVisibilityModifier : Behaviour
{
    public enum EventType
    {
        Assign,
        Activate,
    }

    public sealed class ExperimentEvent : ITypedEvent
    {
        public EventType Type;
        public string? Experiment;
        public string? Variant;
    }

    public string ExperimentId { get; set; } = "exp_id";

    /// <summary>The preference with the device's random number from 0 to 1, which chooses the variant.</summary>
    public string Key => "experiment." + ExperimentId;

    private static Preferences Preferences => Stage.Running.Preferences;

    public SceneObject? ActiveVariant
    {
        get
        {
            var children = Object.Children;
            if (!Preferences.Has(Key) || children.Count == 0)
                return null;
            float[] weights = [.. children.Select(c => c.Get<UIExperimentWeight>()?.Weight ?? 1f / children.Count)];
            var remaining = Preferences.GetFloat(Key) * weights.Sum();
            for (var i = 0; i < children.Count; i++)
            {
                if (remaining < weights[i])
                    return children[i];
                remaining -= weights[i];
            }

            return children[^1];
        }
    }

    public float Randomize()
    {
        if (!Preferences.Has(Key))
            Reroll();
        return Preferences.GetFloat(Key);
    }

    public void Reroll()
    {
        Preferences.Set(Key, Stage.Running.Random.Fraction);
        OnAssign(ExperimentId, ActiveVariant?.Name);
    }

    public void ActivateVariant()
    {
        var variant = ActiveVariant;
        foreach (var child in Object.Children)
            child.Active = child == variant;
        OnActivate(ExperimentId, variant?.Name);
    }

    public void Clear() => Preferences.Delete(Key);

    public static void OnAssign(string experiment, string? variant) =>
        Analytics.Track(new ExperimentEvent { Type = EventType.Assign, Experiment = experiment, Variant = variant });

    public static void OnActivate(string experiment, string? variant) =>
        Analytics.Track(new ExperimentEvent { Type = EventType.Activate, Experiment = experiment, Variant = variant });

    protected override void StartStep()
    {
        Randomize();
        ActivateVariant();
    }
}
