namespace Tirro.Model;

/// <summary>The type by which the component that holds the learner's model is looked up.</summary>
public abstract class TirroModelProvider : ReactiveDataSource<TirroModel>;

/// <summary>Holds the learner's model as long as the program runs. There is one, in the main scene.</summary>
public sealed class TirroModelOwner : TirroModelProvider
{
    protected override IMutableObservable<TirroModel> InitializeData() => new MutableObservable<TirroModel>(new());
}
