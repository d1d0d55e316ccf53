/*
 * Converts an integer to an enum value only if exactly that value is declared, so an undeclared
 * combination of flags yields false and the default.
 */
namespace Tavrel;

/// <summary>Enumeration conversion.</summary>
public static class EnumUtils
{
    public static bool TryConvertToEnum<T>(int value, out T result)
        where T : struct, Enum
    {
        var candidate = (T)Enum.ToObject(typeof(T), value);
        var defined = Enum.IsDefined(candidate);
        result = defined ? candidate : default;
        return defined;
    }
}
