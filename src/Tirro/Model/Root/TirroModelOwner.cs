namespace Tirro.Model;

using Orvo.Core;

/// <summary>By this type the owner of the learner's model is found.</summary>
public abstract class TirroModelProvider : ReactiveDataSource<TirroModel>;

/// <summary>Stands once in the main scene, and holds the model for as long as the program runs.</summary>
public sealed class TirroModelOwner : TirroModelProvider
{
    protected override IMutableObservable<TirroModel> InitializeData() => new MutableObservable<TirroModel>(new());
}
