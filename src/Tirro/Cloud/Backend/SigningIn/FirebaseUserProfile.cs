using Backend;

namespace Ostra.Cloud.Firebase;

using Orvo.Core;

/// <summary>The node where the signed-in learner's progress is kept; none while nobody is signed in.</summary>
public sealed class FirebaseUserProfile(IObservable<DatabaseReference?> impl) : IObservable<DatabaseReference?>
{
    public DatabaseReference? Value => impl.Value;

    public Action<DatabaseReference?>? OnValueChanged
    {
        get => impl.OnValueChanged;
        set => impl.OnValueChanged = value;
    }
}
