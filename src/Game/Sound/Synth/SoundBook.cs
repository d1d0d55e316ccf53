/*
 * Loads instruments and recipes from JSON into one record, with effects and music sharing a single
 * dictionary keyed by clip name. Names must therefore be unique across all the files, since Add
 * throws on a duplicate.
 */
using Newtonsoft.Json;

namespace VevazAzovaz.Sound;

/// <summary>All of <c>content/sounds</c>: the instruments, and a recipe for each clip.</summary>
public sealed record SoundBook(Dictionary<string, Instrument> Instruments, Dictionary<string, SoundRecipe> Recipes)
{
    public static SoundBook Load()
    {
        // Makes a misspelt or unknown property in the JSON throw while loading instead of being
        // ignored.
        var strict = new JsonSerializerSettings { MissingMemberHandling = MissingMemberHandling.Error };
        var recipes = new Dictionary<string, SoundRecipe>();
        foreach (var file in Assets.List("sounds/effects", "*.json").Concat(Assets.List("sounds/music", "*.json")))
        {
            foreach (var (name, recipe) in Assets.Json<Dictionary<string, SoundRecipe>>(file, strict))
            {
                if (recipe.Ladder is [])
                    recipes.Add(name, recipe);
                // A recipe "Chime" with ladder 0, 2, 4 becomes Chime_1, Chime_2 and Chime_3,
                // transposed by those values; plain "Chime" is not added.
                foreach (var (index, semitones) in recipe.Ladder.Index())
                    recipes.Add(RungName(name, index + 1), recipe with { Transpose = semitones });
            }
        }
        return new SoundBook(Assets.Json<Dictionary<string, Instrument>>("sounds/instruments.json", strict), recipes);
    }

    public static string RungName(string name, int rung) => $"{name}_{rung}";
}
