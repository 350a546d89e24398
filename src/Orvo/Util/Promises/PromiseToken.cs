namespace Orvo.Core.Extensions.Promise;

/// <summary>Lets a caller give up on an operation; whoever runs it adds what ends it.</summary>
public sealed class PromiseToken
{
    public bool IsCanceled { get; private set; }

    public Action? OnCancel { get; set; }

    public void Cancel()
    {
        IsCanceled = true;
        OnCancel?.Invoke();
    }
}
