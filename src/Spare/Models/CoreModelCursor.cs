namespace Tirro.Model;

using Orvo.Core;

/// <summary>Supplies the components beside it with a part of the learner's model.</summary>
public abstract class CoreModelCursor<T> : ReactiveDataSource<T>
{
    protected sealed override IMutableObservable<T> InitializeData() => FromCoreModel(CoreModelLocator.CoreModel);

    protected abstract IMutableObservable<T> FromCoreModel(IMutableObservable<TirroModel> root);
}
