namespace Tirro.Model;

using Orvo.Core;

/// <summary>Supplies the components beside it with a model of its own, apart from the learner's.</summary>
public abstract class ObservableModelOwner<T> : ReactiveDataSource<T>
{
    protected sealed override IMutableObservable<T> InitializeData() => new MutableObservable<T>(CreateDefault());

    protected abstract T CreateDefault();
}
