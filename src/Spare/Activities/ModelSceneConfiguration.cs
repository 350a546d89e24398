namespace Tamsil.Scene;

/// <summary>The scenes that have to be loaded during an activity.</summary>
/// <param name="Name">The name of the activity's class, and also of its default scene.</param>
/// <param name="LoadDefaultScene">Whether the activity has a default scene.</param>
public sealed record ScenesForActivity(
    string Name, bool LoadDefaultScene, params IReadOnlyList<string> LoadAdditionalScenes)
{
    public ScenesForActivity(string activity, IReadOnlyList<string> scenes)
        : this(activity, scenes.Contains(activity), [.. scenes.Where(scene => scene != activity)]) { }

    /// <summary>The names of all these scenes, with the default scene first.</summary>
    public IEnumerable<string> LoadScenes =>
        LoadDefaultScene ? LoadAdditionalScenes.Prepend(Name) : LoadAdditionalScenes;
}

/// <summary>Maps the activities of a model to their scenes.</summary>
public abstract class ModelSceneConfiguration
{
    public IReadOnlyList<ScenesForActivity> ActivityScenes { get; set; } = [];

    public abstract Type ModelType { get; }

    /// <summary>Adds an activity with its scenes, or replaces the scenes that it had.</summary>
    public void Set(string activity, IReadOnlyList<string> scenes) => ActivityScenes =
        [.. ActivityScenes.Where(entry => entry.Name != activity), new ScenesForActivity(activity, scenes)];
}

/// <summary>The configuration for the activities of one type of model.</summary>
public class ModelSceneConfiguration<TModel> : ModelSceneConfiguration
{
    public override Type ModelType => typeof(TModel);
}
