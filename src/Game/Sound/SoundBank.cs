using System.Collections.Concurrent;

namespace VevazAzovaz.Sound;

/// <summary>The clips that have been rendered so far. A worker fills it while the game starts; an event's tune waits until it is asked for.</summary>
public sealed class SoundBank(SoundBook book)
{
    private readonly ConcurrentDictionary<string, AudioClip> _clips = new();
    private readonly HashSet<string> _asked = [];

    public AudioClip? Find(string name)
    {
        if (_clips.TryGetValue(name, out var clip))
            return clip;
        if (Audio.HasDevice && _asked.Add(name))
            RenderTune(name);
        return null;
    }

    /// <summary>Effects come first: a late tune fades in unnoticed, a late effect is lost.</summary>
    public void RenderAll()
    {
        foreach (var (name, recipe) in book.Recipes.OrderBy(entry => entry.Value.Loop))
            Render(name, recipe);
    }

    private void RenderTune(string place)
    {
        if (SoundBook.ReadTune(place) is { } tune)
            Jobs.Run(() => Render(place, tune)).Forget();
    }

    private void Render(string name, SoundRecipe recipe) =>
        _clips[name] = new AudioClip(name, Synthesizer.Render(recipe, book.Instruments));
}
