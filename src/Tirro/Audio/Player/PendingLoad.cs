/*
 * Links a promise to a token: the constructor subscribes to the token's cancel event, and the
 * first cancellation unsubscribes again and tries to reject the promise.
 */
using Modules.Content.Music;
using Orvo.Core.Extensions.Promise;

namespace Modules.Audio.Player;

/// <summary>A promise that is rejected when its token is cancelled.</summary>
internal sealed class PendingLoad<T>
{
    private readonly PromiseToken _token;

    public PendingLoad(PromiseToken token)
    {
        _token = token;
        token.OnCancel += Cancel;
    }

    public Promise<T> Promise { get; } = new();

    private void Cancel()
    {
        _token.OnCancel -= Cancel;
        Promise.TryReject(AudioLoadException.ByCaller());
    }
}
