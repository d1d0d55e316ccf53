namespace Tests.EngineTests;

public sealed class SpriteMemoryTests : EngineTestBase
{
    private const float HighResolution = 10;

    private const long MaxCachedBytes = 48 << 20;

    private static readonly string[] ItemSpriteNames =
    [
        .. Directory
            .GetFiles(Path.Combine(Assets.ArtFolder, "items"))
            .Order()
            .Take(30)
            .Select(path => $"items/{Path.GetFileNameWithoutExtension(path)}"),
    ];

    [Fact]
    public void SpritesThatWereNotDrawnForAMinuteAreRemovedFromMemory()
    {
        // Another test may have rendered these sprites in a higher resolution.
        Sprite.RemoveFromCache([.. ItemSpriteNames.Select(item => $"{Packs.ArtPrefix}{item}.svg")]);
        var first = Sprite.Get(ItemSpriteNames[0]).GetImage(HighResolution).EncodePng();
        foreach (var newSprite in new[] { "coin", "gem" })
        {
            foreach (var item in ItemSpriteNames)
                Sprite.Get(item).GetImage(HighResolution);
            Assert.InRange(Sprite.TotalCachedBytes, MaxCachedBytes, long.MaxValue);
            Engine.RunFor(50);
            var recentlyDrawn = Sprite.Get(ItemSpriteNames[1]).GetImage(HighResolution);
            Engine.RunFor(11);
            // Rendering another sprite frees the memory of the old ones.
            Sprite.Get(newSprite).GetImage(HighResolution);
            Assert.True(ReferenceEquals(recentlyDrawn, Sprite.Get(ItemSpriteNames[1]).GetImage(HighResolution)));
            Assert.InRange(Sprite.TotalCachedBytes, 0, MaxCachedBytes);
            Assert.Equal(first, Sprite.Get(ItemSpriteNames[0]).GetImage(HighResolution).EncodePng());
        }
    }
}
