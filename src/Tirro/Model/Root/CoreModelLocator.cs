namespace Tirro.Model;

/// <summary>Gives pages, and what belongs to them, access to the learner's model. <c>Audio</c>, <c>Music</c> and
/// <c>Cloud</c> don't use it: they also run without a scene that has the model.</summary>
public static class CoreModelLocator
{
    /// <summary>The learner's model, which is looked up once.</summary>
    /// <exception cref="InvalidOperationException">No loaded scene has it yet.</exception>
    public static IMutableObservable<TirroModel> CoreModel => Stage.GetState<State>().Model ??= LinkModel;

    /// <summary>Looks the learner's model up in the loaded scenes.</summary>
    public static IMutableObservable<TirroModel> LinkModel =>
        Stage.Running.Scenes.Find<TirroModelProvider>()?.Data
        ?? throw new InvalidOperationException("No loaded scene has the learner's model.");

    private sealed class State
    {
        public IMutableObservable<TirroModel>? Model { get; set; }
    }
}
