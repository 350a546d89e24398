/*
 * Passes a parsed Url to its listeners; DelegateRouter raises it after its string event.
 */
namespace Orvo.UI;

public sealed class EngineEventWithUrl : SceneEvent<Url>;
