using System.Reflection;
using System.Runtime.CompilerServices;

namespace Workbench;

/// <summary>
/// Simulates a new process of the game: resets every static field to its initial value, and clears static collections that were empty at
/// first.
/// </summary>
internal static class StaticFieldReset
{
    private const BindingFlags StaticFieldFlags =
        BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    private static readonly List<Action> FieldRestoreActions = [];

    /// <summary>The first call saves the initial values, so it must come before any code of the game runs.</summary>
    public static void Reset()
    {
        if (FieldRestoreActions.Count == 0)
            CreateFieldRestoreActions();
        else
            FieldRestoreActions.ForEach(restore => restore());
    }

    private static void CreateFieldRestoreActions()
    {
        var fields = GameBoot
            .GameAssemblies.SelectMany(assembly => assembly.GetTypes())
            .Where(CanResetStaticFields)
            .SelectMany(type => type.GetFields(StaticFieldFlags))
            .Where(field => !field.IsLiteral);
        foreach (var field in fields)
        {
            var initialValue = field.GetValue(null);
            if (!field.IsInitOnly)
                FieldRestoreActions.Add(() => field.SetValue(null, initialValue));
            var mustBeEmptyAgain = IsEmptyCollection(initialValue) && !IsReflectionCache(field);
            if (!mustBeEmptyAgain)
                continue;
            var clearMethod = initialValue!.GetType().GetMethod("Clear", Type.EmptyTypes);
            if (clearMethod != null)
                FieldRestoreActions.Add(() => clearMethod.Invoke(initialValue, null));
        }
    }

    private static bool CanResetStaticFields(Type type)
    {
        var isGeneratedByCompiler = type.Name.Contains('<') || type.IsDefined(typeof(CompilerGeneratedAttribute));
        return !isGeneratedByCompiler && !type.IsGenericTypeDefinition && !type.IsEnum;
    }

    private static bool IsEmptyCollection(object? value) => value?.GetType().GetProperty("Count")?.GetValue(value) is 0;

    // Cached information about types stays valid, and is slow to compute again.
    private static bool IsReflectionCache(FieldInfo field) =>
        field.FieldType.GenericTypeArguments is [var key, var value]
        && key == typeof(Type)
        && (value.IsArray || value.IsAssignableTo(typeof(Delegate)) || value == typeof(IterationSafeSet<IEventReceiverBase>));
}
