/*
 * Finds the field or property that an attribute name of a view means, and writes values to it
 * through reflection. Find builds one name table per runtime type on first use and keeps it in a
 * static dictionary, so later lookups for that type need no reflection scan. An instance wraps
 * either a field or a property, and the methods that read or write the value branch on which of
 * the two is set. FindUnsetFields and CopyMemberValues bypass the table and read the fields of a
 * component directly.
 */
using System.Reflection;

namespace Engine;

/// <summary>A field or property that a view can set. "font-size", "FontSize" and "_fontSize" are the same member.</summary>
internal sealed class MemberSettableInViewFile
{
    /// <summary>
    /// DeclaredOnly limits a query to one class. Reflection does not return private fields of base
    /// classes, so the code that uses these flags climbs the hierarchy level by level.
    /// </summary>
    private const BindingFlags DeclaredMemberFlags =
        BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    private static readonly Dictionary<Type, Dictionary<string, MemberSettableInViewFile>> MembersByType = [];

    private readonly FieldInfo? _field;
    private readonly PropertyInfo? _property;

    private MemberSettableInViewFile(FieldInfo? field, PropertyInfo? property) => (_field, _property) = (field, property);

    public Type Type => _field?.FieldType ?? _property!.PropertyType;

    public static MemberSettableInViewFile? Find(object target, string name)
    {
        var type = target.GetType();
        if (!MembersByType.TryGetValue(type, out var members))
        {
            members = GetMembersOfClass(type);
            MembersByType[type] = members;
        }
        return members.GetValueOrDefault(NormalizeName(name));
    }

    /// <summary>Returns the public fields that the view should have set to a node or component, but that are still null.</summary>
    public static IEnumerable<string> FindUnsetFields(Component component)
    {
        // A field declared as nullable counts as optional and is not reported. The query is lazy,
        // so it sees the values at the time the result is enumerated.
        var nullability = new NullabilityInfoContext();
        return component
            .GetType()
            .GetFields(BindingFlags.Instance | BindingFlags.Public)
            .Where(field =>
                (field.FieldType == typeof(Node) || field.FieldType.IsAssignableTo(typeof(Component)))
                && field.GetValue(component) is null
                && nullability.Create(field).WriteState == NullabilityState.NotNull
            )
            .Select(field => field.Name);
    }

    /// <summary>Copies all values of a component to the instance of a subclass that replaces it.</summary>
    public static void CopyMemberValues(Component from, Component to)
    {
        // Stops below Component, so the fields of that base class, and with them the new
        // instance's own link to its node, are not overwritten. Private fields and the backing
        // fields of automatic properties are copied too, but referenced objects are shared, not
        // cloned.
        for (var level = from.GetType(); level != typeof(Component); level = level.BaseType!)
            foreach (var field in level.GetFields(DeclaredMemberFlags))
                field.SetValue(to, field.GetValue(from));
    }

    public void SetValue(object target, object? value)
    {
        // Without DoNotWrapExceptions, an error thrown by a property setter would arrive inside a
        // TargetInvocationException and hide its message.
        if (_field is not null)
            _field.SetValue(target, value);
        else
            _property!.SetValue(target, value, BindingFlags.DoNotWrapExceptions, null, null, null);
    }

    public void SetValueOrAddToCollection(object target, object value)
    {
        var isCollection = ViewAttributeParser.GetCollectionItemType(Type) is not null;
        if (!isCollection)
        {
            SetValue(target, value);
            return;
        }
        // Builds a new collection from the old items plus the value, which works for arrays as
        // well as lists: a member holding a and b that receives c ends up with a, b, c. A null
        // member counts as empty.
        var currentItems = _field is not null ? _field.GetValue(target) : _property!.GetValue(target);
        SetValue(target, ViewAttributeParser.CopyCollectionAndAppend(Type, currentItems, [value]));
    }

    private static string NormalizeName(string name) => name.Replace("-", "").TrimStart('_');

    private static Dictionary<string, MemberSettableInViewFile> GetMembersOfClass(Type type)
    {
        var members = new Dictionary<string, MemberSettableInViewFile>(StringComparer.OrdinalIgnoreCase);
        // Starts at the most derived class, and TryAdd keeps the first entry, so a member hides
        // one of the same name in a base class, and a property wins over a field of the same
        // class.
        for (var level = type; level is not null && level != typeof(object); level = level.BaseType)
        {
            // Private fields can be set only in classes outside the engine assembly. Properties
            // need just a setter, which may be private.
            var isEngineClass = level.Assembly == typeof(Node).Assembly;
            foreach (var property in level.GetProperties(DeclaredMemberFlags))
                if (property.CanWrite && property.Name != nameof(Component.Node))
                    members.TryAdd(property.Name, new MemberSettableInViewFile(field: null, property));
            foreach (var field in level.GetFields(DeclaredMemberFlags))
                if (field.IsPublic || !isEngineClass)
                    members.TryAdd(NormalizeName(field.Name), new MemberSettableInViewFile(field, property: null));
        }
        return members;
    }
}
