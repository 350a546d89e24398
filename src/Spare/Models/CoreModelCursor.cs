namespace Tirro.Model;

/// <summary>Provides a part of the learner's model to the components on the same object.</summary>
public abstract class CoreModelCursor<T> : ReactiveDataSource<T>
{
    protected sealed override IMutableObservable<T> InitializeData() => FromCoreModel(CoreModelLocator.CoreModel);

    protected abstract IMutableObservable<T> FromCoreModel(IMutableObservable<TirroModel> root);
}
