namespace Tamsil.Scene;

/// <summary>The scenes of an activity. Its name is that of the activity's class, and of its main scene.</summary>
/// <param name="LoadDefaultScene">Whether there is a scene with the activity's name.</param>
public sealed record ScenesForActivity(
    string Name, bool LoadDefaultScene, params IReadOnlyList<string> LoadAdditionalScenes)
{
    public ScenesForActivity(string activity, IReadOnlyList<string> scenes)
        : this(activity, scenes.Contains(activity), [.. scenes.Where(scene => scene != activity)]) { }

    public IEnumerable<string> LoadScenes =>
        LoadDefaultScene ? LoadAdditionalScenes.Prepend(Name) : LoadAdditionalScenes;
}

/// <summary>Maps the activities of a model to their scenes.</summary>
public abstract class ModelSceneConfiguration
{
    public IReadOnlyList<ScenesForActivity> ActivityScenes { get; set; } = [];

    public abstract Type ModelType { get; }

    public void Set(string activity, IReadOnlyList<string> scenes) => ActivityScenes =
        [.. ActivityScenes.Where(entry => entry.Name != activity), new ScenesForActivity(activity, scenes)];
}

/// <summary>The configuration for the activities of one type of model.</summary>
public class ModelSceneConfiguration<TModel> : ModelSceneConfiguration
{
    public override Type ModelType => typeof(TModel);
}
