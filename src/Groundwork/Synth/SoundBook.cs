using Newtonsoft.Json;

namespace Groundwork;

/// <summary>All of <c>content/sounds</c>: the instruments, and a recipe for each clip.</summary>
public sealed record SoundBook(Dictionary<string, Instrument> Instruments, Dictionary<string, SoundRecipe> Recipes)
{
    private const string TuneFile = "tune.json";

    private static readonly JsonSerializerSettings Strict = new() { MissingMemberHandling = MissingMemberHandling.Error };

    /// <summary>The tunes that events bring in their folders, each named by its place.</summary>
    public static IEnumerable<string> EventTunes => Assets.List("events", TuneFile).Select(file => file[..^".json".Length]);

    /// <summary>None for a name that is no place of a tune.</summary>
    public static SoundRecipe? ReadTune(string place) => Assets.TextOrNull(place + ".json") is { } text ? Read(text) : null;

    public static SoundRecipe Read(string text) => JsonConvert.DeserializeObject<SoundRecipe>(text, Strict)!;

    public static SoundBook Load()
    {
        var recipes = new Dictionary<string, SoundRecipe>();
        foreach (var file in Assets.List("sounds/effects", "*.json").Concat(Assets.List("sounds/music", "*.json")))
        {
            foreach (var (name, recipe) in Assets.Json<Dictionary<string, SoundRecipe>>(file, Strict))
            {
                if (recipe.Ladder is [])
                    recipes.Add(name, recipe);
                foreach (var (index, semitones) in recipe.Ladder.Index())
                    recipes.Add(RungName(name, index + 1), recipe with { Transpose = semitones });
            }
        }
        return new SoundBook(Assets.Json<Dictionary<string, Instrument>>("sounds/instruments.json", Strict), recipes);
    }

    public static string RungName(string name, int rung) => $"{name}_{rung}";
}
