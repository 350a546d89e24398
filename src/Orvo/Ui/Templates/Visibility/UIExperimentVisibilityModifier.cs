using Orvo.Remoting.Analytics;

namespace Orvo.UI.Visual;

/// <summary>Marks a variant of an experiment with the share of devices that see it, from 0 to 1.</summary>
public sealed class UIExperimentWeight : Component
{
    public float Weight { get; set; }
}

/// <summary>An experiment whose variants are the child objects. Each device chooses one at random, and always shows
/// that one.</summary>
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

    /// <summary>The child that this device shows, or null if it hasn't chosen one yet.</summary>
    public SceneObject? ActiveVariant
    {
        get
        {
            var children = Object.Children;
            if (!Preferences.Has(Key) || children.Count == 0)
                return null;
            float[] weights = [.. children.Select(c => c.Get<UIExperimentWeight>()?.Weight ?? 1f / children.Count)];
            // The variants share the range from 0 to the sum of their weights, and the random number falls into one of
            // the parts.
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

    /// <summary>Returns the device's random number, which is chosen at the first call.</summary>
    public float Randomize()
    {
        if (!Preferences.Has(Key))
            Reroll();
        return Preferences.GetFloat(Key);
    }

    /// <summary>Chooses a new random number, and so perhaps another variant.</summary>
    public void Reroll()
    {
        Preferences.Set(Key, Stage.Running.Random.NextFraction);
        OnAssign(ExperimentId, ActiveVariant?.Name);
    }

    /// <summary>Shows the variant of this device, and reports that.</summary>
    public void ActivateVariant()
    {
        var variant = ActiveVariant;
        foreach (var child in Object.Children)
            child.Active = child == variant;
        OnActivate(ExperimentId, variant?.Name);
    }

    /// <summary>Deletes the random number, so that the device chooses a new one at the next start.</summary>
    public void Clear() => Preferences.Delete(Key);

    /// <summary>Reports which variant the device has chosen.</summary>
    public static void OnAssign(string experiment, string? variant) =>
        Analytics.Track(new ExperimentEvent { Type = EventType.Assign, Experiment = experiment, Variant = variant });

    /// <summary>Reports which variant is shown.</summary>
    public static void OnActivate(string experiment, string? variant) =>
        Analytics.Track(new ExperimentEvent { Type = EventType.Activate, Experiment = experiment, Variant = variant });

    protected override void StartStep()
    {
        Randomize();
        ActivateVariant();
    }
}
