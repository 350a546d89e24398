namespace Orvo.UI;

using Orvo.Core;

/// <summary>The base of components that show or edit a value, their model. They observe it while they are enabled, and
/// can be observed themselves.</summary>
public abstract class ViewModelComponent<TModelData> : LifecycleBehaviour, IMutableObservable<TModelData>
{
    private readonly Action<TModelData> _modelDidUpdate;
    private IObservable<TModelData>? _modelObservable;
    private IMutable<TModelData>? _mutator;
    private IObservable<TModelData>? _subscribed;

    protected ViewModelComponent() => _modelDidUpdate = value => ModelDidUpdate(value);

    /// <summary>Raised with each new value, for bindings in scenes.</summary>
    public SceneEvent<TModelData> ValueChanged { get; } = new();

    public Action<TModelData>? OnValueChanged { get; set; }

    /// <summary>The target of changes, or null if the model can only be read.</summary>
    public IMutable<TModelData>? Mutator
    {
        get
        {
            CreateModelIfNotSet();
            return _mutator;
        }
        set => _mutator = value;
    }

    /// <summary>The observed model.</summary>
    public IObservable<TModelData>? Observable
    {
        get
        {
            CreateModelIfNotSet();
            return _modelObservable;
        }
        set
        {
            if (ReferenceEquals(_modelObservable, value))
                return;
            Unsubscribe();
            _modelObservable = value;
            if (ActiveAndEnabled)
                Subscribe();
        }
    }

    /// <summary>Whether <see cref="Observable"/> is set. A <see cref="Mutator"/> alone isn't enough.</summary>
    public bool HasModel => _modelObservable is not null;

    /// <summary>Sets both <see cref="Observable"/> and <see cref="Mutator"/>.</summary>
    public IMutableObservable<TModelData> Model
    {
        set
        {
            _mutator = value;
            Observable = value;
        }
    }

    public TModelData Value => _modelObservable is null ? GetDefaultValue() : _modelObservable.Value;

    public void Swap(Func<TModelData, TModelData> updateFunction) => Writer.Swap(updateFunction);

    public void Swap(Func<TModelData, TModelData> updateFunction, Action? completion) =>
        Writer.Swap(updateFunction, completion);

    public void SetValue(TModelData data) => Swap(_ => data);

    private IMutable<TModelData> Writer =>
        Mutator ?? throw new InvalidOperationException($"{this} only reads its model and can't write to it.");

    protected virtual TModelData GetDefaultValue() => default!;

    /// <summary>Creates a model of its own if none was set.</summary>
    protected virtual void CreateModelIfNotSet()
    {
        if (_mutator is not null || _modelObservable is not null)
            return;
        Model = new Observable<TModelData>(GetDefaultValue());
    }

    protected override void EnableStep()
    {
        Subscribe();
        base.EnableStep();
    }

    protected override void DisableStep()
    {
        Unsubscribe();
        base.DisableStep();
    }

    protected override void DestroyStep()
    {
        Observable = null;
        base.DestroyStep();
    }

    /// <summary>Called with each new value. Overrides have to call the base method, which notifies all
    /// observers.</summary>
    protected virtual void ModelDidUpdate(TModelData newValue)
    {
        ValueChanged.Raise(newValue);
        OnValueChanged?.Invoke(newValue);
    }

    /// <summary>Subscribes to the model, unless that was already done because the model was set during the enable
    /// step.</summary>
    private void Subscribe()
    {
        if (_modelObservable is null || ReferenceEquals(_subscribed, _modelObservable))
            return;
        Unsubscribe();
        _subscribed = _modelObservable;
        _subscribed.Subscribe(_modelDidUpdate, ObservableSubscription.Hot);
    }

    private void Unsubscribe()
    {
        _subscribed.Unsubscribe(_modelDidUpdate);
        _subscribed = null;
    }
}
