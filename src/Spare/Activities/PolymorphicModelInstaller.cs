using Tamsil.Injection;

namespace Tamsil.Activity;

using Orvo.Core;

/// <summary>Gives the scene of one kind of activity the model in its own type. While another activity goes on, the
/// scene sees the last value of its own, and can't write over the other. Stands above the components that it installs
/// for.</summary>
public abstract class PolymorphicModelInstaller<T, TBase> : Behaviour, IInjected where T : class, TBase
{
    private T? _typedActivity;
    private Container? _container;

    protected IObservable<T>? ReadOnlyActivity { get; private set; }

    /// <summary>None where the model is only read.</summary>
    protected IMutableObservable<T>? MutableActivity { get; private set; }

    public void Inject(Container container)
    {
        _container = container;
        InjectDependencies(
            container.Resolve<IObservable<TBase>>(), container.ResolveOptional<IMutableObservable<TBase>>());
        InstallBindings();
    }

    public void InjectDependencies(IObservable<TBase> observable, IMutableObservable<TBase>? activity = null)
    {
        ReadOnlyActivity = observable.Cursor(SuperToSub);
        MutableActivity = activity?.CursorGetSet(SuperToSub, MutateSuperType);
    }

    /// <summary>Calls <see cref="InstallModel"/>, and may bind more.</summary>
    protected abstract void InstallBindings();

    /// <summary>What the scene sees before there was any activity of its kind.</summary>
    protected abstract T CreateDefaultModel();

    /// <summary>Whether the scene may write its model in place of the present one.</summary>
    protected virtual bool AllowMutation(TBase baseModel, T sceneModel) => baseModel is T;

    protected void InstallModel(bool readOnly)
    {
        if (_container is null || ReadOnlyActivity is null)
            throw new InvalidOperationException($"{this} has got no model yet.");
        _container.BindObservable<T>().To(ReadOnlyActivity);
        if (readOnly)
            return;
        _container.Bind(typeof(IMutable<T>), typeof(IMutableObservable<T>)).To(
            MutableActivity ?? throw new InvalidOperationException($"{this} has a model that is only read."));
    }

    private T SuperToSub(TBase act) => _typedActivity = act as T ?? _typedActivity ?? CreateDefaultModel();

    private TBase MutateSuperType(TBase generic, T specific) => AllowMutation(generic, specific) ? specific : generic;
}
