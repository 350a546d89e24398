namespace Orvo.UI;

/// No view stands for nothing that would come.
public sealed class EngineEventWithView : SceneEvent<View?>;
