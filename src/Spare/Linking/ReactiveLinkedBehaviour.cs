namespace Orvo.UI;

using Orvo.Core;

/// <summary>Joined to the field of the same name on the component that its owner is linked to.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class LinkedFieldAttribute : Attribute;

public interface IReactiveLinkedBehaviour;

/// <summary>Hands its model on to what it is linked to.</summary>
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

    /// <summary>Takes the model of the first source on the same object, if there is one.</summary>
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
