using Backend;

namespace Ostra.Cloud.Firebase;

using Orvo.Core;

/// <summary>The node with the progress of the learner who is signed in, or null.</summary>
public sealed class FirebaseUserProfile(IObservable<DatabaseReference?> impl) : IObservable<DatabaseReference?>
{
    public DatabaseReference? Value => impl.Value;

    public Action<DatabaseReference?>? OnValueChanged
    {
        get => impl.OnValueChanged;
        set => impl.OnValueChanged = value;
    }
}
