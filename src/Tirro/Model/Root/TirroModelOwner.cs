namespace Tirro.Model;

using Orvo.Core;

/// By this type the owner of the learner's model is found.
public abstract class TirroModelProvider : ReactiveDataSource<TirroModel>;

/// Stands once in the main scene, and holds the model for as long as the program runs.
public sealed class TirroModelOwner : TirroModelProvider
{
    protected override IMutableObservable<TirroModel> InitializeData() => new MutableObservable<TirroModel>(new());
}
