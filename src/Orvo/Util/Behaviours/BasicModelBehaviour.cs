namespace Orvo.Core;

public abstract class BasicModelBehaviour : BasicBehaviour;

/// The common base of the framework's plain objects.
public class BasicObject;
