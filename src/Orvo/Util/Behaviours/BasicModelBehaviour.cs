namespace Orvo.Core;

/// <summary>The base of behaviours that hold a model. It has no members.</summary>
public abstract class BasicModelBehaviour : BasicBehaviour;

/// <summary>The base of some plain objects. It has no members.</summary>
public class BasicObject;
