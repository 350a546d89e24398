namespace Orvo.Core.Extensions.Promise;

/// <summary>Lets a caller cancel an operation. The operation adds the action that ends it.</summary>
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
