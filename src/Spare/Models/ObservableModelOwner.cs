namespace Tirro.Model;

/// <summary>Provides a model of its own, separate from the learner's, to the components on the same object.</summary>
public abstract class ObservableModelOwner<T> : ReactiveDataSource<T>
{
    protected sealed override IMutableObservable<T> InitializeData() => new MutableObservable<T>(CreateDefault());

    protected abstract T CreateDefault();
}
