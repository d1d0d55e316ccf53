using System.Reflection.Metadata;
using System.Reflection.PortableExecutable;

namespace RulesTests;

/// <summary>Keeps screens out of the rules. The compiler already refuses the game, but not the engine, whose sprites are part of the data.</summary>
public class RulesBorderTests
{
    /// <summary>What rules may use of the engine: data, files, time, random numbers and texts, but nothing that is on the screen.</summary>
    private static readonly string[] AllowedEngineTypes =
    [
        "App",
        "AppSettings",
        "Assets",
        "Async",
        "BackgroundJobs",
        "Color",
        "Device",
        "KeyValueStore",
        "LocalizedTexts",
        "Log",
        "Maths",
        "PerGame`1",
        "Rect",
        "Rng",
        "Sprite",
    ];

    [Fact]
    public void RulesUseNothingOfTheEngineThatIsOnTheScreen()
    {
        using var library = new PEReader(File.OpenRead(typeof(CurrentGame).Assembly.Location));
        var metadata = library.GetMetadataReader();
        var usedTypes = metadata
            .TypeReferences.Select(metadata.GetTypeReference)
            .Where(type => metadata.GetString(type.Namespace) == nameof(Engine))
            .Select(type => metadata.GetString(type.Name));
        Assert.Empty(usedTypes.Except(AllowedEngineTypes));
    }
}
