/*
 * Converts the attribute texts of views to typed values. ParseAsType is the general entry: it
 * chooses a conversion by the target type and calls itself for the inner type of a nullable and
 * for the items of a collection. The other parsers read fixed shapes and throw a FormatException
 * if the count of numbers does not fit. While ViewFactory.ThrowsOnMissingContent is set, unknown
 * names of pictures, figures and texts are errors too.
 */
using System.Collections;
using System.Globalization;
using System.Reflection;

namespace Engine;

internal static class ViewAttributeParser
{
    /// <summary>
    /// Spaces and commas separate numbers alike, so "10, 20" gives 10 and 20. Empty text gives an
    /// empty array, so a caller that takes the first item needs at least one number. The invariant
    /// culture keeps the decimal point independent of the player's system.
    /// </summary>
    public static float[] ParseNumbers(string text) =>
        Array.ConvertAll(text.Split([' ', ','], StringSplitOptions.RemoveEmptyEntries), number =>
            float.Parse(number, CultureInfo.InvariantCulture)
        );

    public static Vector2 ParseVector(string text) =>
        ParseNumbers(text) switch
        {
            [var both] => new Vector2(both),
            [var x, var y] => new Vector2(x, y),
            _ => throw new FormatException($"'{text}' must be one or two numbers"),
        };

    /// <summary>
    /// Two numbers mean the sides and then the ends: "8 4" gives 8 at the left and right, and 4 at
    /// the top and bottom.
    /// </summary>
    public static EdgeDistances ParseEdges(string text) =>
        ParseNumbers(text) switch
        {
            [var all] => new EdgeDistances(all, all, all, all),
            [var sides, var ends] => new EdgeDistances(sides, ends, sides, ends),
            [var left, var top, var right, var bottom] => new EdgeDistances(left, top, right, bottom),
            _ => throw new FormatException($"'{text}' must be one, two or four numbers"),
        };

    public static Rect ParseRect(string text) =>
        ParseNumbers(text) is [var x, var y, var width, var height]
            ? new Rect(x, y, width, height)
            : throw new FormatException($"'{text}' must be four numbers");

    /// <summary>Parses a pivot: a name such as "top-left", or two numbers that are shares of the width and height.</summary>
    public static Vector2 ParsePivot(string text) =>
        char.IsLetter(text[0]) ? ((Align)ParseAsType(text, typeof(Align))!).ToPivot() : ParseVector(text);

    /// <summary>
    /// Recognizes arrays and exactly List&lt;T&gt;; null means that the type is handled as a single
    /// value.
    /// </summary>
    public static Type? GetCollectionItemType(Type type)
    {
        if (type.IsArray)
            return type.GetElementType();
        var isList = type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>);
        return isList ? type.GenericTypeArguments[0] : null;
    }

    /// <summary>Returns a copy of a list or array with additional items at the end.</summary>
    public static object CopyCollectionAndAppend(Type type, object? collection, params IEnumerable<object?> items)
    {
        object?[] all = [.. (collection as IEnumerable)?.Cast<object?>() ?? [], .. items];
        // The array needs the real item type, because the List<T> constructor and a member of
        // array type do not accept an object array. The type must therefore be one that
        // GetCollectionItemType recognizes.
        var array = Array.CreateInstance(GetCollectionItemType(type)!, all.Length);
        Array.Copy(all, array, all.Length);
        return type.IsArray ? array : Activator.CreateInstance(type, array)!;
    }

    /// <summary>
    /// The order of the checks matters: strings come first so that an empty text stays an empty
    /// string, while for other reference types, collections included, it means null.
    /// </summary>
    public static object? ParseAsType(string text, Type type)
    {
        if (type == typeof(string))
            return text.StartsWith('@') ? LocalizedTexts.Get(ParseTextKey(text)) : text.Replace("\\n", "\n");
        if (Nullable.GetUnderlyingType(type) is { } inner)
            return text == "" ? null : ParseAsType(text, inner);
        if (text == "" && !type.IsValueType)
            return null;
        // Hyphens are dropped and case is ignored, so "top-left" matches a member named TopLeft.
        if (type.IsEnum)
            return Enum.Parse(type, text.Replace("-", ""), ignoreCase: true);
        if (type.IsPrimitive)
            return Convert.ChangeType(text, type, CultureInfo.InvariantCulture);
        if (type == typeof(Vector2))
            return ParseVector(text);
        if (type == typeof(EdgeDistances))
            return ParseEdges(text);
        if (type == typeof(Rect))
            return ParseRect(text);
        if (type == typeof(FloatRange))
        {
            // A single number fills both ends: "5" becomes a range from 5 to 5.
            var range = ParseVector(text);
            return new FloatRange(range.X, range.Y);
        }
        if (type == typeof(Sprite))
        {
            if (ViewFactory.ThrowsOnMissingContent && !Sprite.Exists(text))
                throw CreateNotFoundError("picture", text);
            return Sprite.Get(text);
        }
        if (type == typeof(FigureData))
        {
            if (ViewFactory.ThrowsOnMissingContent && !FigureData.Exists(text))
                throw CreateNotFoundError("figure", text);
            return FigureData.Get(text);
        }
        if (GetCollectionItemType(type) is { } elementType)
        {
            // A semicolon is needed if the items contain spaces themselves. As an array of
            // vectors, "1 2; 3 4" gives (1, 2) and (3, 4), but "1 2" gives (1, 1) and (2, 2).
            // Since empty items are removed, "1 2;" gives the single vector (1, 2).
            var separator = text.Contains(';') ? ';' : ' ';
            var items = text.Split(separator, StringSplitOptions.RemoveEmptyEntries);
            return CopyCollectionAndAppend(type, collection: null, items.Select(item => ParseAsType(item.Trim(), elementType)));
        }

        // A view can set members of any class that has a static method to parse a text.
        var reader = type.GetMethod("Parse", BindingFlags.Public | BindingFlags.Static, [typeof(string)])
            ?? type.GetMethod("GetByName", BindingFlags.Public | BindingFlags.Static, [typeof(string)])
            ?? throw new FormatException($"{type.Name} cannot be read from text: it has no static Parse(string) or GetByName(string)");
        return reader.Invoke(null, BindingFlags.DoNotWrapExceptions, null, [text], null);
    }

    /// <summary>
    /// Cuts off the first character unchecked, so callers must have tested for the leading '@'. It
    /// returns the key, not the text, so that a label can store the key.
    /// </summary>
    public static string ParseTextKey(string attributeValue)
    {
        var key = attributeValue[1..];
        if (ViewFactory.ThrowsOnMissingContent && LocalizedTexts.Find(key) is null)
            throw CreateNotFoundError("text", key);
        return key;
    }

    private static FormatException CreateNotFoundError(string kind, string name) => new($"there is no {kind} '{name}'");
}
