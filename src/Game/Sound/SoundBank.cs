using System.Collections.Concurrent;

namespace VevazAzovaz.Sound;

/// <summary>The clips that have been rendered so far. A worker fills it while the game starts.</summary>
public sealed class SoundBank(SoundBook book)
{
    private readonly ConcurrentDictionary<string, AudioClip> _clips = new();

    public AudioClip? Find(string name) => _clips.TryGetValue(name, out var clip) ? clip : null;

    /// <summary>Effects come first: a late tune fades in unnoticed, a late effect is lost.</summary>
    public void RenderAll()
    {
        foreach (var (name, recipe) in book.Recipes.OrderBy(entry => entry.Value.Loop))
            _clips[name] = new AudioClip(name, Synthesizer.Render(recipe, book.Instruments));
    }
}
