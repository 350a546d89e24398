namespace Orvo.UI;

using Orvo.Core;

/// <summary>Links the field to the one with the same name on the linked component.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class LinkedFieldAttribute : Attribute;

/// <summary>Marks the linked components with a model, whatever its type.</summary>
public interface IReactiveLinkedBehaviour;

/// <summary>Passes its model to the linked component.</summary>
public abstract class ReactiveLinkedBehaviour<T> : LinkedBehaviour, IReactiveLinkedBehaviour
{
    [field: LinkedField]
    public IMutableObservable<T>? ModelProperty { get; private set; }

    public IMutableObservable<T>? Model
    {
        get
        {
            if (ModelProperty is null)
                TryObtainDataSource();
            return ModelProperty;
        }
        set => ModelProperty = value;
    }

    /// <summary>Uses the model of the first data source on the same object, if there is one.</summary>
    public void TryObtainDataSource()
    {
        if (DataSource<IMutableObservable<T>>.FindCompatibleSourcesFor(this).FirstOrDefault() is { } found)
            ModelProperty = (IMutableObservable<T>?)found.DataObject;
    }

    public void SubscribeWithLifeCycle<TValue>(IObservable<TValue> observable, Action<TValue> handler) =>
        SubscribeUntilDestroy(observable, handler);

    protected override void StartStep()
    {
        base.StartStep();
        TryObtainDataSource();
    }
}
