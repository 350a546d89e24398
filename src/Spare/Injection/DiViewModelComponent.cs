using Orvo.UI;
using Tamsil.Injection;

namespace Tamsil.DependencyInjection;

using Orvo.Core;

/// <summary>Gets its model from a container. Without something to write to it only shows.</summary>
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
