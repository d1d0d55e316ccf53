namespace Tests;

/// <summary>A test that is skipped if the game's fonts are not installed.</summary>
public sealed class FactWithGameFontsAttribute : FactAttribute
{
    public const string SkipReason = "The game's fonts are not installed. A build downloads them if npm is installed.";

    public FactWithGameFontsAttribute()
    {
        if (!Font.AreGameFontsInstalled)
            Skip = SkipReason;
    }
}

/// <inheritdoc cref="FactWithGameFontsAttribute"/>
public sealed class TheoryWithGameFontsAttribute : TheoryAttribute
{
    public TheoryWithGameFontsAttribute()
    {
        if (!Font.AreGameFontsInstalled)
            Skip = FactWithGameFontsAttribute.SkipReason;
    }
}
