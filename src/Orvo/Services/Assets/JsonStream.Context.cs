/*
 * Turns characters from a TextReader into JsonNode values by recursive descent. ReadNode consumes
 * the first character of a value and chooses a reader by it, so each of these readers starts
 * behind that character. Arrays and objects pass through ReadNested and call ReadNode again for
 * their contents. All share one character of look-ahead, the position used in error messages and
 * the current depth. Errors are not caught here, so the first one ends the parse, and a Context
 * serves a single value.
 */
using System.Text;

namespace Content.JsonStream;

public static partial class JsonStream
{
    /// <summary>
    /// What TextReader.Read returns when no characters are left.
    /// </summary>
    private const int End = -1;

    /// <summary>The state of a parser. Lines are counted from 0, characters in a line from 1.</summary>
    private sealed class Context(TextReader json)
    {
        private int _lineNumber;
        private int _charNumber;
        private int _depth;
        /// <summary>
        /// The character read ahead, or null if there is none. End is stored like a character, so
        /// it must not be confused with null.
        /// </summary>
        private int? _peeked;

        public JsonNode ReadNode()
        {
            while (true)
            {
                var c = ConsumeChar();
                switch (c)
                {
                    case '\t' or '\n' or '\r' or ' ':
                        continue;
                    case '"':
                        return ReadString();
                    case '[':
                        return ReadNested(ReadArray);
                    case '{':
                        return ReadNested(ReadObject);
                    case 't':
                        // The literal is chosen by its first letter alone; ExpectLiteral checks
                        // the others.
                        return ExpectLiteral("true", true);
                    case 'f':
                        return ExpectLiteral("false", false);
                    case 'n':
                        return ExpectLiteral("null", JsonNode.Null());
                    case End:
                        throw CreateError("Unexpected end of JSON:");
                    case '-' or '.' or '+':
                        // Signs and a leading dot are let through here; TryCreateNumber decides
                        // whether the whole text is a number.
                        return ReadNumber((char)c);
                    default:
                        return char.IsDigit((char)c)
                            ? ReadNumber((char)c)
                            : throw CreateError($"Unexpected character '{(char)c}':");
                }
            }
        }

        private int Peek() => _peeked ??= json.Read();

        /// <summary>
        /// All characters must be taken through this method, or the position in error messages
        /// would drift. At the end of the text the position stays as it is.
        /// </summary>
        private int ConsumeChar()
        {
            var c = Peek();
            _peeked = null;
            if (c == '\n')
            {
                _lineNumber = _lineNumber + 1;
                _charNumber = 0;
            }
            else if (c != End)
            {
                _charNumber++;
            }

            return c;
        }

        /// <summary>
        /// Gives the position of the last consumed character, not of a peeked one: "[1,x" ends in
        /// "Unexpected character 'x':0(4)".
        /// </summary>
        private InvalidDataException CreateError(string message) => new($"{message}{_lineNumber}({_charNumber})");

        /// <summary>Reads a nested value, up to a maximum depth, since a stack overflow would end the
        /// process.</summary>
        private JsonNode ReadNested(Func<JsonNode> read)
        {
            // Checked before descending. Depth counts open levels, not containers: "[[1],[2]]"
            // reaches 2, because the first inner array is closed before the second opens.
            if (++_depth > JsonNode.MaxDepth)
                throw CreateError("Nested too deeply: ");
            var node = read();
            _depth--;
            return node;
        }

        private JsonNode ExpectLiteral(string literal, JsonNode node)
        {
            // The first letter was consumed by ReadNode. What follows the literal is left to the
            // enclosing reader.
            foreach (var letter in literal.AsSpan(1))
            {
                if (ConsumeChar() != letter)
                    throw CreateError("Unexpected character: ");
            }

            return node;
        }

        /// <summary>
        /// Starts behind the opening quote and consumes the closing one. Raw line breaks and other
        /// control characters are kept as they are.
        /// </summary>
        private string ReadString()
        {
            StringBuilder text = new(32);
            while (true)
            {
                var c = ConsumeChar();
                switch (c)
                {
                    case '"':
                        return text.ToString();
                    case End:
                        throw CreateError("Unexpected end of JSON:");
                    case '\\':
                        text.Append(ReadEscape());
                        break;
                    default:
                        text.Append((char)c);
                        break;
                }
            }
        }

        private char ReadEscape()
        {
            var c = ConsumeChar();
            return c switch
            {
                '"' or '\\' or '/' => (char)c,
                'b' => '\b',
                'f' => '\f',
                'n' => '\n',
                'r' => '\r',
                't' => '\t',
                'u' => ReadUnicodeEscape(),
                _ => throw CreateError($"Unknown escape character {(char)c}: "),
            };
        }

        private char ReadUnicodeEscape()
        {
            var unit = 0;
            for (var i = 0; i < 4; i++)
            {
                var c = ConsumeChar();
                // Tested before the cast, which would turn -1 into the character U+FFFF.
                if (c == End)
                    throw new InvalidDataException("Unexpected end of stream while parsing unicode escape");
                if (!char.IsAsciiHexDigit((char)c))
                    throw CreateError($"Unexpected character '{(char)c}': ");
                unit = unit * 16 + Convert.ToInt32(((char)c).ToString(), 16);
            }

            return (char)unit;
        }

        private JsonNode ReadNumber(char first)
        {
            StringBuilder text = new(16);
            text.Append(first);
            // Only peeks at the character that ends the number, since the enclosing reader needs
            // it: in "[12]" the bracket must still close the array. The order of signs, dots and
            // exponents isn't checked here, so "1-2" is collected whole and then judged by
            // TryCreateNumber.
            while (Peek() is var c and not End && (char.IsDigit((char)c) || (char)c is '+' or '-' or '.' or 'E' or 'e'))
                text.Append((char)ConsumeChar());
            return JsonNode.TryCreateNumber(text.ToString(), out var number)
                ? number
                : throw CreateError($"Invalid number '{text}': ");
        }

        private JsonNode ReadArray()
        {
            var array = JsonNode.Array();
            while (true)
            {
                switch (Peek())
                {
                    // Commas are skipped like blanks, so "[1,,2 3]" has three items.
                    case '\t' or '\n' or '\r' or ' ' or ',':
                        ConsumeChar();
                        break;
                    case ']':
                        ConsumeChar();
                        return array;
                    case End:
                        throw CreateError("Unexpected end of JSON:");
                    default:
                        // The character was only peeked at, because ReadNode consumes it itself.
                        array.Add(ReadNode());
                        break;
                }
            }
        }

        private JsonNode ReadObject()
        {
            var members = JsonNode.Object();
            // The name that waits for its value, or null between members. It decides which
            // characters are allowed next.
            string? name = null;
            while (true)
            {
                var c = Peek();
                switch (c)
                {
                    // The condition belongs to the comma only; blanks are skipped in either state.
                    case '\t' or '\n' or '\r' or ' ':
                    case ',' when name is null:
                        ConsumeChar();
                        break;
                    // Has to stand before the plain quote case, which would otherwise replace the
                    // waiting name: {"a" "b"} fails here and names a.
                    case '"' when name is not null:
                        throw CreateError($"Expected value after key {name}: ");
                    case '"':
                        ConsumeChar();
                        name = ReadString();
                        break;
                    case ':' when name is not null:
                        ConsumeChar();
                        members[name] = ReadNode();
                        // Allows a comma or the next name again.
                        name = null;
                        break;
                    case '}':
                        ConsumeChar();
                        return members;
                    default:
                        throw CreateError($"Unexpected character '{(char)c}': ");
                }
            }
        }
    }
}
