using System.Runtime.InteropServices;
using Raylib_cs;

namespace Tidewarden.Engine;

/// <summary>An OpenGL 3.3 program, compiled at its first use. The setters act on the shader in use.</summary>
public sealed unsafe class Shader(string vertexSource, string fragmentSource)
{
    private readonly Dictionary<string, int> _locations = [];
    private uint _id;

    public void Use()
    {
        if (_id == 0)
        {
            using Utf8Buffer vertex = vertexSource.ToUtf8Buffer(), fragment = fragmentSource.ToUtf8Buffer();
            _id = Rlgl.LoadShaderCode(vertex.AsPointer(), fragment.AsPointer());
            if (_id == 0 || _id == Rlgl.GetShaderIdDefault()) Log.Error($"A shader does not compile:\n{fragmentSource}");
        }

        Rlgl.EnableShader(_id);
    }

    public void Set(string name, float value) => Rlgl.SetUniform(Location(name), &value, (int)ShaderUniformDataType.Float, 1);

    public void Set(string name, Vector2 value) => Rlgl.SetUniform(Location(name), &value, (int)ShaderUniformDataType.Vec2, 1);

    public void Set(string name, Vector3 value) => Rlgl.SetUniform(Location(name), &value, (int)ShaderUniformDataType.Vec3, 1);

    public void Set(string name, Vector4 value) => Rlgl.SetUniform(Location(name), &value, (int)ShaderUniformDataType.Vec4, 1);

    public void Set(string name, Color value) => Set(name, new Vector4(value.R, value.G, value.B, value.A));

    /// <summary>In the shader the matrix stands on the left of the vector.</summary>
    public void Set(string name, in Matrix4x4 value) => Rlgl.SetUniformMatrix(Location(name), Matrix4x4.Transpose(value));

    public void Set(string name, Texture texture, int slot)
    {
        Rlgl.ActiveTextureSlot(slot);
        Rlgl.EnableTexture(texture.Id);
        Rlgl.ActiveTextureSlot(0);
        Rlgl.SetUniform(Location(name), &slot, (int)ShaderUniformDataType.Int, 1);
    }

    private int Location(string name)
    {
        ref int location = ref CollectionsMarshal.GetValueRefOrAddDefault(_locations, name, out bool known);
        if (known) return location;
        using Utf8Buffer text = name.ToUtf8Buffer();
        return location = Rlgl.GetLocationUniform(_id, text.AsPointer());
    }
}
