/*
 * Draws an emitter's particles with one atlas call per sprite, and reports each particle to the
 * fingerprint with a hash and the square it may cover. Both paths take their values from
 * GetQuantizedAppearance, so what is hashed is what is drawn. The particle list is only read here;
 * moving, adding and removing happen in the animation step. The paint and the atlas arrays are
 * static and shared by all emitters, so they are filled anew right before each draw call, and two
 * emitters must not draw at the same time.
 */
using System.Runtime.CompilerServices;
using SkiaSharp;

namespace Engine;

public sealed partial class Particles
{
    /// <summary>
    /// Half of the square root of 2 is about 0.7071, rounded up here so that a sprite stays inside
    /// its reported square at any rotation. A particle of size 40 reaches 28.4 units from its
    /// center.
    /// </summary>
    private const float HalfDiagonalOfUnitSquare = 0.71f;
    private static readonly SKPaint Paint = new();

    // Reusable arrays, one set for each number of particles, because Skia's method DrawAtlas needs arrays of the exact length.
    private static readonly (SKRect[] Sources, SKRotationScaleMatrix[] Places, SKColor[] Tints)[] AtlasArraysByParticleCount = new (
        SKRect[],
        SKRotationScaleMatrix[],
        SKColor[]
    )[MaxParticles + 1];

    /// <summary>
    /// A generous estimate that leaves out drag. With a top speed of 100, gravity of 200 and a
    /// lifetime of 0.5, the travel is (100 + 200 * 0.5) * 0.5 = 100 units, to which the radius and
    /// four particle sizes are added.
    /// </summary>
    internal override Rect Bounds =>
        Node.Rect.Expand(Radius.Max + ParticleSize.Max * 4 + (Speed.Max + Math.Abs(Gravity) * Lifetime.Max) * Lifetime.Max);

    internal override void AddPartsToFingerprint(in DrawState state, VisualFingerprint fingerprint)
    {
        foreach (var particle in _particles)
        {
            var appearance = GetQuantizedAppearance(particle, state);
            var half = appearance.Size * HalfDiagonalOfUnitSquare;
            // The image counts by object identity, so a newly made image changes the hash even if
            // the particle stands still. The largest particle size is included because Draw
            // derives the sampling from it. An index beyond a since shortened Sprites array hashes
            // as 0, and Draw skips that particle too.
            fingerprint.AddPart(
                HashCode.Combine(appearance, GetImageHash(particle.SpriteIndex, state), Additive, ParticleSize.Max),
                new SKRect(
                    appearance.Position.X - half,
                    appearance.Position.Y - half,
                    appearance.Position.X + half,
                    appearance.Position.Y + half
                )
            );
        }

        // Also renders the pixels of the sprite, so that they are ready when the particles are drawn.
        int GetImageHash(int spriteIndex, in DrawState drawState) =>
            spriteIndex < Sprites.Length ? RuntimeHelpers.GetHashCode(GetImage(Sprites[spriteIndex], drawState)) : 0;
    }

    internal override void Draw(SKCanvas canvas, in DrawState state)
    {
        Paint.BlendMode = Additive ? SKBlendMode.Plus : SKBlendMode.SrcOver;
        // An atlas call takes a single image, hence one pass per sprite. Particles of later
        // sprites therefore cover those of earlier ones, whatever their age.
        for (var spriteIndex = 0; spriteIndex < Sprites.Length; spriteIndex++)
        {
            var count = 0;
            foreach (var particle in _particles)
                if (particle.SpriteIndex == spriteIndex)
                    count++;
            if (count > 0)
                DrawParticlesOfSprite(canvas, state, spriteIndex, count);
        }
    }

    private void DrawParticlesOfSprite(SKCanvas canvas, in DrawState state, int spriteIndex, int count)
    {
        // Taken by reference, so that newly created arrays stay in the shared table. The count is
        // at most MaxParticles, because AddParticle stops there, and the table has one entry more
        // than that.
        ref var batch = ref AtlasArraysByParticleCount[count];
        if (batch.Sources is null)
            batch = (new SKRect[count], new SKRotationScaleMatrix[count], new SKColor[count]);

        var sprite = Sprites[spriteIndex];
        var image = GetImage(sprite, state);
        var i = 0;
        foreach (var particle in _particles)
        {
            // The index i advances only for matching particles and so ends at count. Every slot is
            // overwritten, and no values of an earlier draw remain.
            if (particle.SpriteIndex != spriteIndex)
                continue;
            var appearance = GetQuantizedAppearance(particle, state);
            batch.Sources[i] = SKRect.Create(image.Width, image.Height);
            batch.Places[i] = GetImagePlacement(image, appearance);
            batch.Tints[i] = appearance.Tint.ToSkia(state.GroupAlpha);
            i++;
        }
        canvas.DrawAtlas(
            image,
            batch.Sources,
            batch.Places,
            batch.Tints,
            SKBlendMode.Modulate,
            Sprite.GetSampling(image.Width, ParticleSize.Max * state.PixelsPerNodeUnit),
            Paint
        );
    }

    /// <summary>
    /// The longer side of the image becomes the particle's size: an image of 64 by 32 at size 40 is
    /// scaled by 0.625 to 40 by 20. The anchor is the image's center, so the particle turns around
    /// its own position.
    /// </summary>
    private static SKRotationScaleMatrix GetImagePlacement(SKImage image, in ParticleAppearance appearance) =>
        SKRotationScaleMatrix.CreateDegrees(
            appearance.Size / Math.Max(image.Width, image.Height),
            appearance.RotationDegrees,
            appearance.Position.X,
            appearance.Position.Y,
            image.Width / 2f,
            image.Height / 2f
        );

    private SKImage GetImage(Sprite sprite, in DrawState state) =>
        sprite.GetImage(
            ParticleSize.Max * state.PixelsPerNodeUnit / sprite.SizeInPoints.X,
            state.PixelsPerScreenUnit * Screen.ScreenUnitsPerPoint
        );

    // Returns the visible values of a particle. They are rounded, so that drifting particles look unchanged in most frames and need not be
    // drawn again.
    private ParticleAppearance GetQuantizedAppearance(in Particle particle, in DrawState state)
    {
        static float Rounded(float value, float step) => MathF.Round(value / step) * step;

        const float PixelStep = 0.25f,
            DegreeStep = 2,
            AlphaStep = 1 / 48f;
        // A quarter of a pixel in node units, for example 0.125 at 2 pixels per unit. The rounding
        // thus stays equally fine on screen at any scale.
        var step = PixelStep / state.PixelsPerNodeUnit;
        var lifeShare = particle.AgeSeconds / particle.Lifetime;
        // A position is stored relative to the emitter. In world space the place of emission is
        // added, as seen from the node now: if the node has since moved 10 units to the right,
        // this shifts the particle 10 units to the left.
        var position = particle.Position + (WorldSpace ? Node.WorldToLocal(particle.EmitterPosition) : Vector2.Zero);
        // The size is never 0, because Skia would then skip all following particles when it draws on the CPU.
        var size = MathF.Max(step, Rounded(particle.Size * SizeOverLife.Evaluate(lifeShare), step));
        var tint = particle.Color * Color;
        // The canvas has its y axis pointing down, so both y and the direction of rotation change
        // sign.
        return new ParticleAppearance(
            new Vector2(Rounded(position.X, step), Rounded(-position.Y, step)),
            size,
            Rounded(-particle.RotationDegrees, DegreeStep),
            tint.WithAlpha(Rounded(tint.A * AlphaOverLife.Evaluate(lifeShare), AlphaStep))
        );
    }

    private readonly record struct ParticleAppearance(Vector2 Position, float Size, float RotationDegrees, Color Tint);
}
