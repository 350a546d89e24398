namespace Orvo.UI;

using Orvo.Core;

/// <summary>Shows or edits one value of the model: hears its changes while enabled, and is an observable
/// itself.</summary>
public abstract class ViewModelComponent<TModelData> : LifecycleBehaviour, IMutableObservable<TModelData>
{
    private readonly Action<TModelData> _modelDidUpdate;
    private IObservable<TModelData>? _modelObservable;
    private IMutable<TModelData>? _mutator;
    private IObservable<TModelData>? _subscribed;

    protected ViewModelComponent() => _modelDidUpdate = value => ModelDidUpdate(value);

    /// <summary>The outlet that a scene wires.</summary>
    public SceneEvent<TModelData> ValueChanged { get; } = new();

    public Action<TModelData>? OnValueChanged { get; set; }

    public IMutable<TModelData>? Mutator
    {
        get
        {
            CreateModelIfNotSet();
            return _mutator;
        }
        set => _mutator = value;
    }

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

    /// <summary>A mutator alone does not count.</summary>
    public bool HasModel => _modelObservable is not null;

    /// <summary>Where writes go and what is observed, at once.</summary>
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

    /// <summary>A component that nobody gave a model keeps one of its own.</summary>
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

    /// <summary>Overrides call this one, or nobody outside hears of the value.</summary>
    protected virtual void ModelDidUpdate(TModelData newValue)
    {
        ValueChanged.Raise(newValue);
        OnValueChanged?.Invoke(newValue);
    }

    /// <summary>A model may be installed within the enable step: one subscription stays, whoever comes first.</summary>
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
