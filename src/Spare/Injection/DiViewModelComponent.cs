using Tamsil.Injection;

namespace Tamsil.DependencyInjection;

using Orvo.Core;

/// <summary>A view model component with a model from a container. If that has only an observable, the component is
/// read-only.</summary>
public abstract class DiViewModelComponent<TModel> : ViewModelComponent<TModel>, IInjected
{
    public void InjectDependencies(IObservable<TModel> observable, IMutable<TModel>? mutable = null)
    {
        Mutator = mutable;
        Observable = observable;
    }

    public virtual void Inject(Container container) => InjectDependencies(
        container.Resolve<IObservable<TModel>>(), container.ResolveOptional<IMutable<TModel>>());
}
