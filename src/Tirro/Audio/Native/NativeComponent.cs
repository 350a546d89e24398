using global::Cairnel;

namespace Modules.Audio;

/// <summary>Owns an instance of the audio library, which is created, enabled and destroyed with the
/// component.</summary>
public abstract class NativeComponent : Behaviour
{
    /// <summary>The handle of the library's instance, or 0 if there is none.</summary>
    private nint _instance;

    /// <summary>Thrown when a call into the library fails.</summary>
    public sealed class NativeException(string message) : Exception(message);

    public bool HasInstance => _instance != 0;

    protected nint Instance
    {
        get => _instance != 0 ? _instance : throw new InvalidOperationException("Native null pointer");
        set => _instance = value;
    }

    private string ClassName => GetType().Name;

    /// <summary>Creates the library's instance. Returns its handle, or 0 if that fails.</summary>
    protected abstract nint NativeConstructor();

    protected override void WakeStep()
    {
        _instance = NativeConstructor();
        if (_instance == 0)
            throw new InvalidOperationException($"Constructor for {ClassName} returned a native null pointer");
    }

    protected override void EnableStep()
    {
        if (HasInstance)
            Report(EntryPoints.NativeComponent_OnEnable(_instance), "enable");
        else
            Log.Error($"{this} was enabled with no instance set");
    }

    protected override void DisableStep()
    {
        if (HasInstance)
            Report(EntryPoints.NativeComponent_OnDisable(_instance), "disable");
        else
            Log.Error($"{this} was disabled with no instance set");
    }

    protected override void DestroyStep()
    {
        if (!HasInstance)
            return;
        Report(EntryPoints.NativeComponent_Destroy(_instance), "destroy");
        _instance = 0;
    }

    /// <summary>Logs a failed call. The component's state changes anyway.</summary>
    private void Report(int result, string operation)
    {
        if (result != 0)
            Log.Error(new NativeException($"[NativeComponent] Failed to {operation} `{ClassName}`"));
    }
}
