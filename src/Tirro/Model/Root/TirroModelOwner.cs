namespace Tirro.Model;

using Orvo.Core;

/// Stands once in the main scene, and holds the model for as long as the program runs.
public sealed class TirroModelOwner : TirroModelProvider
{
    protected override IMutableObservable<TirroModel> InitializeData() => new MutableObservable<TirroModel>(new());
}
