using Tamsil.Injection;

namespace Tamsil.Activity;

using Orvo.Core;

/// <summary>Provides the model of an activity to its scene, in the activity's own type. During other activities the
/// scene sees the last value, and can't change the model. Belongs on an object above the components that use the
/// model.</summary>
public abstract class PolymorphicModelInstaller<T, TBase> : Behaviour, IInjected where T : class, TBase
{
    /// <summary>The latest activity of type <typeparamref name="T"/>, or the default model.</summary>
    private T? _typedActivity;
    private Container? _container;

    protected IObservable<T>? ReadOnlyActivity { get; private set; }

    /// <summary>The model for changes, or null if it is read-only.</summary>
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

    /// <summary>Binds what the scene needs. Has to call <see cref="InstallModel"/>.</summary>
    protected abstract void InstallBindings();

    /// <summary>Creates the value for the time before the first activity of this type.</summary>
    protected abstract T CreateDefaultModel();

    /// <summary>Whether the scene may replace the current value by its own.</summary>
    protected virtual bool AllowMutation(TBase baseModel, T sceneModel) => baseModel is T;

    /// <summary>Binds the activity as an observable, and as a mutable one unless the scene may only read it.</summary>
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

    private T SuperToSub(TBase activity) => _typedActivity = activity as T ?? _typedActivity ?? CreateDefaultModel();

    private TBase MutateSuperType(TBase generic, T specific) => AllowMutation(generic, specific) ? specific : generic;
}
