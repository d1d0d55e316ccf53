/*
 * Builds an object of a requested type by reflection, so that code which takes such objects can be
 * tested without hand-written samples. One ordered chain of cases picks the value for a type: a
 * simple value, an object of the running game, null, a collection or a newly built object.
 * Collections and built objects call that chain again for their parts, and a depth counter ends
 * the recursion. The cases that read CurrentGame need a running game.
 */
using System.Collections;
using System.Reflection;

namespace Tests.AnalyticsTests;

/// <summary>Creates objects of any type. In a full object, strings hold the name and numbers the position of their member.</summary>
internal sealed class SampleObjectFactory(bool isFull)
{
    /// <summary>
    /// Ends the recursion for types that contain themselves: at this depth an object becomes null
    /// and a list stays empty.
    /// </summary>
    private const int MaxNestingDepth = 4;

    public object? Create(Type type) => Create(type, "", 0, 0);

    /// <summary>
    /// The first matching case wins, so strings and arrays must come before the collection case, as
    /// both are IEnumerable too. Interfaces count as abstract and give null. Numbers are the index
    /// plus 1, so the third int parameter is 3 in a full object and 0 otherwise.
    /// </summary>
    private object? Create(Type type, string memberName, int memberIndex, int nestingDepth) =>
        Nullable.GetUnderlyingType(type) is { } inner ? (isFull ? Create(inner, memberName, memberIndex, nestingDepth) : null)
        : type == typeof(string) ? (isFull ? memberName : "")
        : type == typeof(bool) ? isFull
        : type.IsEnum ? Enum.GetValues(type).GetValue(isFull ? Enum.GetValues(type).Length - 1 : 0)
        : type.IsPrimitive || type == typeof(decimal) ? Convert.ChangeType(isFull ? memberIndex + 1 : 0, type)
        : type == typeof(PlayerSave) ? CurrentGame.Player
        : type == typeof(UserEntity) ? CurrentGame.Player!.User
        : type == typeof(BoardData) ? CurrentGame.MainBoardData
        : type == typeof(BoardItemData) ? CurrentGame.MainBoardData.GetItemInCurrentChainVersion(11, 3)
        : type == typeof(DailyChallengeDayHandler) ? DailyChallengeManager.Current?.CurrentDayHandler
        : type == typeof(ItemInfo) ? new ItemInfo(11, 3)
        : type == typeof(Sprite) ? Sprite.Get("coin")
        : type.IsArray ? Array.CreateInstance(type.GetElementType()!, 0)
        : type.IsAbstract || type.IsAssignableTo(typeof(Delegate)) || type.IsAssignableTo(typeof(Component)) ? null
        : type.IsAssignableTo(typeof(IEnumerable)) ? CreateCollection(type, nestingDepth)
        : nestingDepth == MaxNestingDepth ? null
        : CreateObject(type, nestingDepth + 1);

    private object CreateCollection(Type type, int nestingDepth)
    {
        var made = Activator.CreateInstance(type)!;
        // A dictionary is no IList, so it stays empty even in a full object.
        if (made is IList list && isFull && nestingDepth < MaxNestingDepth)
            list.Add(Create(type.GetGenericArguments()[0], "item", 0, nestingDepth + 1));
        return made;
    }

    private object CreateObject(Type type, int nestingDepth)
    {
        // The constructor with the most parameters wins, and members are then not set separately.
        // Without parameters, the code below fills the members instead.
        if (
            type.GetConstructors().MaxBy(each => each.GetParameters().Length) is { } constructor
            && constructor.GetParameters() is { Length: > 0 } parameters
        )
            return constructor.Invoke([
                .. parameters.Select((parameter, i) => Create(parameter.ParameterType, parameter.Name!, i, nestingDepth)),
            ]);
        var made = Activator.CreateInstance(type)!;
        // Skipped fields count too, so a number shows the position among the public fields.
        // Properties start again at 0.
        foreach (var (i, field) in type.GetFields(BindingFlags.Public | BindingFlags.Instance).Index())
            if (!field.IsInitOnly)
                field.SetValue(made, Create(field.FieldType, field.Name, i, nestingDepth));
        foreach (var (i, property) in type.GetProperties(BindingFlags.Public | BindingFlags.Instance).Index())
            if (property.SetMethod is { IsPublic: true } && property.GetIndexParameters().Length == 0)
                property.SetValue(made, Create(property.PropertyType, property.Name, i, nestingDepth));
        return made;
    }
}
