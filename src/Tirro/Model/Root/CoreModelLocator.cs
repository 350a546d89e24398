namespace Tirro.Model;

using Orvo.Core;

/// <summary>Hands the learner's model to whoever does not stand beside its owner.</summary>
public static class CoreModelLocator
{
    /// <exception cref="InvalidOperationException">No scene with an owner is loaded yet.</exception>
    public static IMutableObservable<TirroModel> CoreModel => Stage.GetState<State>().Model ??= LinkModel;

    public static IMutableObservable<TirroModel> LinkModel =>
        Stage.Running.Scenes.Find<TirroModelProvider>()?.Data
        ?? throw new InvalidOperationException("No loaded scene has the learner's model.");

    private sealed class State
    {
        public IMutableObservable<TirroModel>? Model { get; set; }
    }
}
