using System.Reflection;
using System.Runtime.CompilerServices;

namespace Workbench;

/// <summary>
/// A new process for the game without leaving this one: every static field gets its first value back,
/// and every static collection that began empty is emptied. So the game needs no code that exists only for tests.
/// </summary>
internal static class StaticFieldReset
{
    private const BindingFlags StaticFieldFlags =
        BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    private static readonly List<Action> RestoreActions = [];

    /// <summary>The first call, which must come before any game code has run, notes what later ones restore.</summary>
    public static void Reset()
    {
        if (RestoreActions.Count == 0)
            SaveInitialValues();
        else
            RestoreActions.ForEach(restore => restore());
    }

    private static void SaveInitialValues()
    {
        var fields = GameBoot
            .GameAssemblies.SelectMany(assembly => assembly.GetTypes())
            .Where(HasOwnStaticFields)
            .SelectMany(type => type.GetFields(StaticFieldFlags))
            .Where(field => !field.IsLiteral);
        foreach (var field in fields)
        {
            var initialValue = field.GetValue(null);
            if (!field.IsInitOnly)
                RestoreActions.Add(() => field.SetValue(null, initialValue));
            if (!IsEmptyCollection(initialValue) || IsReflectionCache(field))
                continue;
            var clearMethod = initialValue!.GetType().GetMethod("Clear", Type.EmptyTypes);
            if (clearMethod != null)
                RestoreActions.Add(() => clearMethod.Invoke(initialValue, null));
        }
    }

    private static bool HasOwnStaticFields(Type type)
    {
        var isGeneratedByCompiler = type.Name.Contains('<') || type.IsDefined(typeof(CompilerGeneratedAttribute));
        return !isGeneratedByCompiler && !type.IsGenericTypeDefinition && !type.IsEnum;
    }

    private static bool IsEmptyCollection(object? value) => value?.GetType().GetProperty("Count")?.GetValue(value) is 0;

    // What was learnt about a class stays true, and is costly to learn again.
    private static bool IsReflectionCache(FieldInfo field) =>
        field.FieldType.GenericTypeArguments is [var key, var value]
        && key == typeof(Type)
        && (value.IsArray || value.IsAssignableTo(typeof(Delegate)) || value == typeof(IterationSafeSet<IEventReceiverBase>));
}
