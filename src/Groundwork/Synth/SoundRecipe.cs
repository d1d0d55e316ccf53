namespace Groundwork;

/// <summary>How a clip is made; <c>content/sounds/README.md</c> explains the notation.</summary>
public sealed record SoundRecipe
{
    /// <summary>Seconds that each word of a track lasts.</summary>
    public float Step { get; init; } = 0.06f;

    /// <summary>The share of a step by which every second one is late.</summary>
    public float Swing { get; init; }

    /// <summary>Decibels above or below the common loudness.</summary>
    public float Level { get; init; }

    public float Reverb { get; init; } = 0.2f;
    public bool Loop { get; init; }
    public int Transpose { get; init; }

    /// <summary>Makes one clip for each of these transpositions.</summary>
    public int[] Ladder { get; init; } = [];

    /// <summary>Steps to a bar.</summary>
    public int Bar { get; init; } = 8;

    /// <summary>The notes of each chord, from the bass upwards.</summary>
    public Dictionary<string, string> Chords { get; init; } = [];

    /// <summary>A chord for each bar.</summary>
    public string Harmony { get; init; } = "";

    public Dictionary<string, string> Phrases { get; init; } = [];

    /// <summary>Each is "instrument gain: notes".</summary>
    public string[] Tracks { get; init; } = [];
}
