/*
 * Gives closed, non-generic class names to events with one or two arguments. The classes add no
 * members, so raising and listening work as in the SceneEvent base. Each is a type of its own: an
 * EngineEventWithInt can be passed where a SceneEvent<int> is expected, but a plain
 * SceneEvent<int> can't be assigned to an EngineEventWithInt.
 */
namespace Orvo.Core;

// Names for the common kinds of SceneEvent<T>. Templates need them, since they can't name type arguments.

public class EngineEventWithInt : SceneEvent<int>;
public class EngineEventWithLong : SceneEvent<long>;
public class EngineEventWithBool : SceneEvent<bool>;
public class EngineEventWithFloat : SceneEvent<float>;
public class EngineEventWithDouble : SceneEvent<double>;
/// <summary>
/// Listeners have to expect null here, whereas the items of EngineEventWithStrings are declared as
/// not null.
/// </summary>
public class EngineEventWithString : SceneEvent<string?>;
public class EngineEventWithColor : SceneEvent<Colour>;
public class EngineEventWithSprite : SceneEvent<Sprite?>;
public class EngineEventWithVector2 : SceneEvent<Vector2>;
public class EngineEventWithVector3 : SceneEvent<Vector3>;
public class EngineEventWithVector4 : SceneEvent<Vector4>;
/// <summary>
/// The list is a single argument, so a listener is called once with the whole list and not once per
/// item.
/// </summary>
public class EngineEventWithInts : SceneEvent<IList<int>>;
public class EngineEventWithLongs : SceneEvent<IList<long>>;
public class EngineEventWithBools : SceneEvent<IList<bool>>;
public class EngineEventWithFloats : SceneEvent<IList<float>>;
public class EngineEventWithDoubles : SceneEvent<IList<double>>;
public class EngineEventWithStrings : SceneEvent<IList<string>>;
public class EngineEventWithColors : SceneEvent<IList<Colour>>;
public class EngineEventWithSprites : SceneEvent<IList<Sprite>>;
public class EngineEventWithVector2s : SceneEvent<IList<Vector2>>;
public class EngineEventWithVector3s : SceneEvent<IList<Vector3>>;
public class EngineEventWithVector4s : SceneEvent<IList<Vector4>>;
/// <summary>
/// The pair kinds pass two separate arguments, so listeners take two parameters and not a tuple.
/// </summary>
public class EngineEventWithIntPair : SceneEvent<int, int>;
public class EngineEventWithLongPair : SceneEvent<long, long>;
public class EngineEventWithBoolPair : SceneEvent<bool, bool>;
public class EngineEventWithFloatPair : SceneEvent<float, float>;
public class EngineEventWithDoublePair : SceneEvent<double, double>;
public class EngineEventWithStringPair : SceneEvent<string, string>;
public class EngineEventWithStringAndObject : SceneEvent<string, object?>;
public class EngineEventWithJsonNode : SceneEvent<JsonNode>;
public class EngineEventWithException : SceneEvent<Exception>;
