/*
 * Loads the JSON files under loops into one dictionary on first use and answers lookups by name
 * from it. PresetsByName fills LoadedPresets through LoadAllPresets, whose nested converter builds
 * steps, vectors and curves from their short JSON forms. Mistakes in the content therefore surface
 * at the first access, whichever preset was asked for.
 */
using Newtonsoft.Json.Linq;

namespace Groundwork;

/// <summary>Reads the animations in <c>content/loops</c>. The "Kind" of a step is the name of its class.</summary>
public static class AnimationPresetLibrary
{
    private static readonly PerGame<Dictionary<string, AnimationPreset>?> LoadedPresets = new(static () => null);

    /// <summary>
    /// A load that throws leaves the cache null, so the next access reads the files again.
    /// </summary>
    public static IReadOnlyDictionary<string, AnimationPreset> PresetsByName => LoadedPresets.Value ??= LoadAllPresets();

    public static AnimationPreset GetPresetByName(string name) =>
        PresetsByName.GetValueOrDefault(name) ?? throw new KeyNotFoundException($"There is no animation loop named {name}.");

    private static Dictionary<string, AnimationPreset> LoadAllPresets()
    {
        // A misspelt property in a step throws instead of being ignored.
        var settings = new JsonSerializerSettings
        {
            Converters = [new AnimationStepJsonConverter()],
            MissingMemberHandling = MissingMemberHandling.Error,
        };
        // ToDictionary throws if two files define the same name, so names must be unique across
        // files.
        return Assets
            .ListFiles("loops", "*.json")
            .SelectMany(file => Assets.ReadJson<Dictionary<string, AnimationPreset>>(file, settings))
            .ToDictionary();
    }

    private sealed class AnimationStepJsonConverter : JsonConverter
    {
        private static readonly Type StepsByKeyType = typeof(IReadOnlyDictionary<string, AnimationStep>);

        public override bool CanWrite => false;

        public override bool CanConvert(Type type) =>
            type == typeof(AnimationStep) || type == typeof(Vector2) || type == typeof(KeyframeCurve) || type == StepsByKeyType;

        /// <summary>
        /// The dictionary of steps and a single step are both JSON objects, so the check on the
        /// type must come first. A vector may be a pair or one number: 1.5 becomes (1.5, 1.5).
        /// </summary>
        public override object ReadJson(JsonReader reader, Type type, object? existing, JsonSerializer serializer) =>
            JToken.Load(reader) switch
            {
                JObject steps when type == StepsByKeyType => steps.ToObject<OrderedDictionary<string, AnimationStep>>(serializer)!,
                JObject step => ReadStep(step, serializer),
                JArray pair => new Vector2((float)pair[0], (float)pair[1]),
                var text when type == typeof(KeyframeCurve) => KeyframeCurve.Parse((string)text!),
                var number => new Vector2((float)number),
            };

        public override void WriteJson(JsonWriter writer, object? value, JsonSerializer serializer) => throw new NotSupportedException();

        private static object ReadStep(JObject step, JsonSerializer serializer)
        {
            var kind = Type.GetType($"{typeof(AnimationStep).Namespace}.{step["Kind"]}", throwOnError: true)!;
            // Steps have no member for Kind, so MissingMemberHandling.Error would reject it if it
            // stayed.
            step.Remove("Kind");
            // CanConvert refuses the concrete step type, so this call does not lead back into
            // ReadStep endlessly.
            return step.ToObject(kind, serializer)!;
        }
    }
}
