using Backend;
using Modules.Init;
using Ostra.Cloud.Firebase;

namespace Tamsil.Firebase;

using Orvo.Core;

/// <summary>Creates a typed view of a node, whose changes are written to the node.</summary>
public delegate IMutableObservable<T> Converter<T>(IMutableObservable<FirebaseNodeState> node);

public static partial class FirebaseSchema
{
    /// <summary>Returns a view of a node as a record. Writing it changes only children that are properties of the
    /// record.</summary>
    public static IMutableObservable<T> TypedFromVariant<T>(IMutableObservable<FirebaseNodeState> node) =>
        node.CursorGetSet(
            static state => FromVariant<T>(state)!,
            static (state, value) => state with
            {
                Data = ToVariant<T>(value).Aggregate(
                    state.Data, static (data, member) => data.Assoc(member.Key, member.Value)),
            });

    /// <summary>Returns a function that creates a view of a node as a map. Only changed entries are converted, in both
    /// directions.</summary>
    public static Converter<IAssocable<K, V>> TypedMapFromVariantMap<K, V>(KeyConstructor<K> keyConstructor)
        where K : IEquatable<K> => node =>
    {
        TypedMapDeserializer<K, V> deserializer = new(keyConstructor, static value => FromVariant<V>(value)!);
        return node
            .CursorGetSet(deserializer.Process, static (state, value) => state with { Data = value.Variant })
            .CursorGetSet(static pair => pair.Typed, CreateErasedMapSerializer<K, V>());
    };

    /// <summary>Returns a function that applies the changes of a typed map to its form in the cloud.</summary>
    public static Func<TypedAndVariant<K, V>, IAssocable<K, V>, TypedAndVariant<K, V>> CreateErasedMapSerializer<K, V>()
        where K : IEquatable<K> => Reconcile;

    /// <summary>Keeps a local copy of the node at <paramref name="path"/> below the current value of <paramref
    /// name="reference"/>, and returns a typed view of it.</summary>
    /// <param name="lifetime">The copy is disposed when this ends.</param>
    /// <param name="syncPromises">A promise is added here that resolves when all of the node has arrived.</param>
    public static IMutableObservable<T> CursorFirebase<T>(
        IObservable<DatabaseReference?> reference, string path, Converter<T> converter,
        IDisposableLifetimeController? lifetime = null, ICollection<Promise>? syncPromises = null)
    {
        var mirror = FirebaseMutableObservable.FromDatabaseReference(reference.Cursor(node => node?.Child(path)));
        lifetime?.Own(mirror);
        syncPromises?.Add(mirror.WaitFor(static state => state.Synchronized).Then(static _ => { }));
        return converter(mirror);
    }

    /// <summary>Sets the destination to the source's value, and then keeps both equal until the returned action is
    /// called.</summary>
    public static Action Synchronize<T>(IMutableObservable<T> destination, IMutableObservable<T> source)
    {
        destination.Reset(source.Value);
        source.Subscribe(destination.Reset, ObservableSubscription.Cold);
        destination.Subscribe(source.Reset, ObservableSubscription.Cold);
        return () =>
        {
            source.Unsubscribe(destination.Reset);
            destination.Unsubscribe(source.Reset);
        };
    }

    /// <summary>Copies the source to the destination until the returned action is called.</summary>
    public static Action Propagate<T>(IMutable<T> destination, IObservable<T> source)
    {
        source.Subscribe(destination.Reset);
        return () => source.Unsubscribe(destination.Reset);
    }

    /// <summary>Calls the setter with the learner's profile node, now and whenever another learner signs in.</summary>
    public static async Task TrackUserProfileAsync(
        IDisposableLifetimeController lifetime, Action<DatabaseReference?> setter) =>
        lifetime.SubscribeForLifetime(await ServiceManager.Get<FirebaseUserProfile>(), setter);

    private static TypedAndVariant<K, V> Reconcile<K, V>(TypedAndVariant<K, V> old, IAssocable<K, V> typed)
        where K : IEquatable<K> => ReferenceEquals(typed, old.Typed)
            ? old
            : new(
                typed.Changes(old.Typed).Aggregate(old.Variant, static (variant, change) => change.Value is { } value
                    ? variant.Assoc(change.Key.ToString()!, ToVariant((object?)value.Value))
                    : variant.Dissoc(change.Key.ToString()!)),
                typed);
}
