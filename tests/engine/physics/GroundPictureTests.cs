/*
 * Renders four destructible cells of ground in a real window and checks a screenshot against the
 * physics world. The scene is built and cut first. Collider queries then sort the points of a grid
 * into rock, lit hole and shaded hole, and the scripted run takes the picture and quits. After the
 * window is closed, the pixel under each sorted point has to show the matching colour, so picture
 * and colliders must agree on the same cuts.
 */
namespace Engine.Tests;

public class GroundPictureTests
{
    [Fact]
    public void The_ground_is_drawn_where_it_is_solid_and_its_backdrop_in_every_hole_with_its_shadow()
    {
        VirtualScreen.Require();
        var shot = Path.Combine(Path.GetTempPath(), $"ground-{Guid.NewGuid():N}.png");
        const int size = 800;
        // SKColor prints alpha first, so these are opaque blue, as in the backdrop's material, and
        // opaque green, as in the camera's background. A rock pixel must be neither.
        const string wall = "#ff0000ff", background = "#ff00ff00";
        var cast = new Vector2(0.2f, -0.3f);
        var seenAt = new List<(Vector2 Point, bool? IsShaded)>(); // null for rock
        try
        {
            using (var host = new WindowHost("Test", size * 3 / 2, size, PlayScript.Parse($"wait 3 frames\nscreenshot {shot}\nquit")))
            {
                Content.Load(new[] { "shaders/Ground.glsl", "art/ground/Rock.svg", "art/stamps/BlastStamp0.svg" }
                    .Select(file => new ContentFile(file, Path.Combine(Folders.Content, file))));
                var camera = new SceneObject("Camera").AddComponent<Camera>();
                camera.transform.Position = new(0, 0, -5);
                camera.FieldOfView = 90; // ten units high
                camera.Background = new(0, 1, 0);
                var blue = new Material { Color = new(0, 0, 1) };

                var material = new Material(Assets.Find<Shader>("Ground")!) { MainTexture = Assets.Find<Texture>("Rock") };
                material.SetFloat("_IsDSpriteActive", 1);
                var stamp = Assets.Find<Texture>("BlastStamp0")!;
                Color32[] shape = stamp.Pixels.ToArray();
                // The last argument of StampMatrix is 40 times X, so 0, 60 and -120. The stamp at
                // the origin is 4 units wide and lies over the corner where the four cells meet,
                // so the same list cuts into all of them.
                List<PaintRequest> blasts = [.. new Vector2[] { default, new(1.5f, 1), new(-3, -2) }
                    .Select(at => new PaintRequest(PaintRequest.StampMatrix(at, new(4), 40 * at.X), shape, new(stamp.Width, stamp.Height),
                        Color.White))];
                foreach (var center in new Vector2[] { new(-3, -3), new(3, -3), new(-3, 3), new(3, 3) })
                {
                    var cell = new SceneObject("cell");
                    cell.transform.Position = center.XYZ();
                    var picture = cell.AddComponent<RockRenderer>();
                    var rock = cell.AddComponent<DestructibleRenderer>();
                    // The fields are found by name at run time, so renaming one still compiles but
                    // fails here.
                    foreach (var (field, value) in new (string, object)[] { ("sprite", rock), ("size", new Vector2(6)) })
                        FieldTable.Find(typeof(RockRenderer), field)!.Set(picture, value);
                    picture.SharedMaterial = material;
                    rock.RebuildFast(0);
                    var backdrop = new SceneObject("backdrop", cell.transform);
                    backdrop.SetActive(false);
                    var back = backdrop.AddComponent<HoleBackdropRenderer>();
                    FieldTable.Find(typeof(HoleBackdropRenderer), "sprite")!.Set(back, rock);
                    (back.SharedMaterial, back.SortingOrder) = (blue, -2);
                    var shadow = backdrop.AddComponent<RimShadowRenderer>();
                    foreach (var (field, value) in new (string, object)[] { ("holes", back), ("cast", cast),
                        ("color", new Color(0, 0, 0, 0.6f)) })
                        FieldTable.Find(typeof(RimShadowRenderer), field)!.Set(shadow, value);
                    shadow.SortingOrder = -1;
                    backdrop.SetActive(true);
                    // Draw it once before cutting, so that the cuts are changes.
                    var whole = new Batcher();
                    back.Draw(whole, default, camera);
                    // Without holes the backdrop has nothing to fill and adds no vertices.
                    Assert.Equal(0, whole.VertexCount);
                    Assert.True(picture.IsWholeWithin(picture.Bounds));
                    rock.CutMinRGB(blasts);
                    Assert.False(picture.IsWholeWithin(picture.Bounds));
                    cell.AddComponent<GroundCollider>();
                }

                for (var x = -4.9f; x < 5; x += 0.13f)
                    for (var y = -4.9f; y < 5; y += 0.13f)
                    {
                        // If the edge crosses one of these small circles, both results are correct.
                        var point = new Vector2(x, y);
                        // A shaded point has rock at half the cast and at the full cast behind it:
                        // for (0, 0) that is around (-0.1, 0.15) and (-0.2, 0.3). Points that
                        // match no case, such as those near an edge, are left out.
                        if (IsAllRock(point)) seenAt.Add((point, null));
                        else if (IsAllHole(point) && IsAllHole(point - cast / 2) && IsAllHole(point - cast)) seenAt.Add((point, false));
                        else if (IsAllHole(point) && IsAllRock(point - cast / 2) && IsAllRock(point - cast)) seenAt.Add((point, true));
                    }
                host.Run();
            }

            using var seen = SkiaSharp.SKBitmap.Decode(shot);
            // All three kinds must occur, or the loop below could pass without having tested one
            // of them.
            Assert.Equal(3, seenAt.DistinctBy(place => place.IsShaded).Count());
            foreach (var (point, isShaded) in seenAt)
            {
                // The view is 10 units high on 800 pixels, so 80 pixels per unit, with the origin
                // at (600, 400) and Y growing downwards in the image. The point (1, 2) is read at
                // (680, 240).
                var color = seen.GetPixel((int)(size * 0.75f + point.X * size / 10), (int)(size / 2f - point.Y * size / 10));
                var isRight = isShaded switch
                {
                    null => color.ToString() is not (wall or background),
                    false => color is { Red: 0, Green: 0, Blue: > 230 },
                    true => color is { Red: 0, Green: 0, Blue: < 180 },
                };
                Assert.True(isRight, $"{point} shows {color}, and shaded is {isShaded}");
            }
        }
        finally { File.Delete(shot); }

        static bool IsAllHole(Vector2 point) => Physics.OverlapCircle(point, 0.05f, 1) is null;

        static bool IsAllRock(Vector2 point)
        {
            // An overlapping circle would prove just some rock, so nine points in a 3 × 3 grid,
            // 0.05 apart, must all be solid.
            for (var i = 0; i < 9; i++)
                if (Physics.OverlapPoint(point + 0.05f * new Vector2(i % 3 - 1, i / 3 - 1), 1) is null) return false;
            return true;
        }
    }
}
