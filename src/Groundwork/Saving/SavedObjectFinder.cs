using System.Collections;
using System.Reflection;
using Newtonsoft.Json.Linq;

namespace Groundwork;

/// <summary>
/// Finds all objects of certain types in a save, wherever they are. Parts of the save that can't contain such an object are skipped, so that
/// a search takes little time.
/// </summary>
/// <param name="isWanted">True for the types to find. These must be classes, because a found struct would only be a copy.</param>
public sealed class SavedObjectFinder(Predicate<Type> isWanted)
{
    private readonly Dictionary<Type, (bool IsWanted, FieldInfo[] FieldsToSearch)> _searchedTypes = [];

    /// <param name="excludedPart">A part of the save in which nothing is searched.</param>
    public List<object> FindAll(object save, object? excludedPart = null)
    {
        List<object> found = [];
        Search(save);
        return found;

        void Search(object? value)
        {
            if (value == null || value == excludedPart)
                return;
            if (value is IEnumerable values)
            {
                foreach (var element in value is IDictionary dictionary ? dictionary.Values : values)
                    Search(element);
                return;
            }
            var (isValueWanted, fields) = GetSearchedType(value.GetType());
            if (isValueWanted)
                found.Add(value);
            foreach (var field in fields)
                Search(field.GetValue(value));
        }
    }

    private (bool IsWanted, FieldInfo[] FieldsToSearch) GetSearchedType(Type type)
    {
        if (!_searchedTypes.TryGetValue(type, out var searchedType))
        {
            FieldInfo[] fields = [.. InMemorySaveCopier.GetSavedFields(type).Where(field => CanContainWantedObject(field.FieldType, []))];
            searchedType = (isWanted(type), fields);
            _searchedTypes[type] = searchedType;
        }
        return searchedType;
    }

    private bool CanContainWantedObject(Type type, HashSet<Type> checkedTypes)
    {
        if (!checkedTypes.Add(type) || InMemorySaveCopier.IsCopiedByAssignment(type) || type.IsAssignableTo(typeof(JToken)))
            return false;
        if (isWanted(type))
            return true;
        var containedTypes =
            type.IsArray ? [type.GetElementType()!]
            : type.IsAssignableTo(typeof(IEnumerable)) ? type.GetGenericArguments()
            : InMemorySaveCopier.GetSavedFields(type).Select(field => field.FieldType);
        return containedTypes.Any(contained => CanContainWantedObject(contained, checkedTypes));
    }
}
