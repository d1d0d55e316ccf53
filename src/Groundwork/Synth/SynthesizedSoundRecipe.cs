namespace Groundwork;

/// <summary>The recipe from which a sound clip is synthesized. Its notation is explained in <c>content/sounds/README.md</c>.</summary>
public sealed record SynthesizedSoundRecipe
{
    /// <summary>The duration of one step in seconds. Each word of a track lasts one step.</summary>
    public float Step { get; init; } = 0.06f;

    /// <summary>The delay of every second step, as a fraction of a step.</summary>
    public float Swing { get; init; }

    /// <summary>The difference from the standard loudness in decibels.</summary>
    public float Level { get; init; }

    public float Reverb { get; init; } = 0.2f;
    public bool Loop { get; init; }
    public int Transpose { get; init; }

    /// <summary>The transpositions in semitones. Each becomes a separate clip. If the list is empty, there is only one clip.</summary>
    public int[] Ladder { get; init; } = [];

    /// <summary>The number of steps in a bar.</summary>
    public int Bar { get; init; } = 8;

    /// <summary>The notes of each chord, starting with the lowest.</summary>
    public Dictionary<string, string> Chords { get; init; } = [];

    /// <summary>The chord for each bar.</summary>
    public string Harmony { get; init; } = "";

    public Dictionary<string, string> Phrases { get; init; } = [];

    /// <summary>The tracks. Each has the format "instrument gain: notes".</summary>
    public string[] Tracks { get; init; } = [];
}
